#pragma once

#include "events/fair_panel.hpp"

class RankData;

// The best players by level and by charm, and one's own place among them.
class Top : public FairPanel {
public:
    explicit Top(Session& session);

private:
    enum Tab { byLevel = 1, byCharm, guildWar };

    void onOpened() override;
    void updateListView();
    void showList();
    void showRow(int index, Node& row);
    const RankData& ranking() const;

    const std::vector<Node*> tabs{&widget("tab_level"), &widget("tab_charm"), &widget("tab_party")};
    ListView& list = widget<ListView>("list");
    Tab tab = byLevel;
};
