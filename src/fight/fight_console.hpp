#pragma once

#include "shell/base_ui.hpp"

// The lower edge of a fight: anger, the player's skills and the way to the end. In a fight that is only
// watched the skills show what the player's figure does by itself.
class FightConsole : public BaseUI {
public:
    enum class Skills { byHand, byThemselves };

    FightConsole(Session& session, Skills use);

    void setAnger(double anger);
    // The stage of the tower; 0: none.
    void setStage(int stage);
    // The skill that is used by itself, an id of ConfigSkill.
    void markAutomatic(int skill);
    // No more orders.
    void endOrders();

    // The light of a button whose skill waits for its turn goes out when the skill flies.
    void showWaiting(int slot);
    void endWaiting();
    // Where a skill flies from, on the screen.
    Vec2 placeOf(int slot) const;

    std::function<void(int slot, int skill)> onSkill;  // a tap on one that the anger is enough for
    std::function<void()> onSkip;

private:
    struct Slot {
        Button& button;
        int skill;  // 0: none is learned
        int cost;
        bool ready = false;
    };

    void showReady(Slot& slot, bool ready);

    const Skills use;
    bool takesOrders = true;
    Bar& angerBar = widget<Bar>("angerBar1");
    Label& angerText = widget<Label>("perTxt");
    std::vector<Slot> slots;
    std::weak_ptr<Node> waitingLight;
};
