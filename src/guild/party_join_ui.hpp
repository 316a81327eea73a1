#pragma once

#include "guild/party_base_ui.hpp"

class PartyList;

// For players without a guild: found one, or ask another to take them in.
class PartyJoinUI : public PartyBaseUI {
public:
    explicit PartyJoinUI(Session& session);

private:
    void onOpened() override;
    void onNews() override;
    void showTab(int number);
    void showNeeds();
    void found();
    void enter();

    const std::vector<Node*> tabs = widgets("tab", 2);
    PartyList& partyList;
};
