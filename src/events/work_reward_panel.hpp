#pragma once

#include "events/fair_panel.hpp"

// The festival's rice dumplings for goods and dresses.
class WorkRewardPanel : public FairPanel {
public:
    explicit WorkRewardPanel(Session& session);

private:
    void onOpened() override;
    void onNews() override { showTexts(); }
    void showTexts();
    void showRow(int index, Node& row);
    void exchange(int index);

    ListView& list = widget<ListView>("listView");
};
