#pragma once

#include "shell/base_ui.hpp"
#include "shell/reward.hpp"

// What the player has just been given, over a turning light. A tap anywhere sends it down the screen.
class FrameItem : public BaseUI {
public:
    // Somebody who gave it.
    struct Giver {
        std::string playerId, name;
        int img = 0;  // which of the player's pictures
        int sex = 0;
    };
    enum class Falls { down, toBag };
    // Anything that can be shown and named.
    struct Sight {
        std::string picture, caption;
    };

    // One reward, or three side by side.
    FrameItem(Session& session, const std::vector<Reward>& rewards, Falls falls = Falls::down);
    FrameItem(Session& session, const Reward& reward, const Giver& giver);
    FrameItem(Session& session, const std::vector<Sight>& sights, Falls falls = Falls::down);

    void onBackKey() override { collect(); }

private:
    void onEnter() override;
    void collect();

    const std::vector<Image*> pictures = widgets<Image>("iv_item", 3);
    size_t count = 0;
    Falls falls;
};
