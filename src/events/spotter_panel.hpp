#pragma once

#include "events/find_diff.hpp"

// The game of differences: an invitation, then up to five rounds of one pair of pictures each, against the
// clock. What was begun goes on when the player comes back in time.
class SpotterPanel : public BaseUI {
public:
    explicit SpotterPanel(Session& session);

private:
    void onEnter() override;

    bool isPlaying() const { return view && view->touchEnabled; }
    void onStartClicked();
    void doNextStart();
    void doStart();
    void resetView();
    void removeView();
    void showState();

    void update();
    void showTime(Seconds left);
    void updateCount();
    void celebrate();
    void roundEnd();
    void updateLevel();
    void updateReward();

    std::shared_ptr<FindDiff> view;  // there is one during a round
    Seconds shownTime = 0;
    Random random;
    const std::vector<Image*> lamps = widgets<Image>("lamp", SpotterData::differences);
};
