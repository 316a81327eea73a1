#pragma once

#include "shell/base_ui.hpp"
#include "shell/effects.hpp"
#include "shell/price.hpp"

// A page of the cultivation panel: things of which one is chosen, and a button that raises it. The button
// glows while that is possible.
class CultivationTab : public BaseUI {
public:
    // What is chosen when the player turns to this page.
    virtual int first() const = 0;
    void choose(int number);
    // The chosen one, as things stand now.
    virtual void update() = 0;

protected:
    CultivationTab(Session& session, const std::string& layout);

    void onNews() override {
        if (isVisible()) update();
    }
    void play(const GameConst::Animation& animation, const std::string& movement, Node& layer, Vec2 at,
              std::function<void()> then = {}) {
        playEffect(session.armatures, animation, movement, layer, at, std::move(then));
    }
    // Plays a ray that runs from one place to another. It is `length` long as it was drawn.
    void playRay(const GameConst::Animation& animation, const std::string& movement, float length,
                 Node& layer, Vec2 from, Vec2 to, std::function<void()> then);

    Node& glow = widget("glow");
    int chosen = 0;
};
