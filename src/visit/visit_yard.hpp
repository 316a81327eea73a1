#pragma once

#include "shell/chest.hpp"
#include "shell/reward.hpp"
#include "shell/session.hpp"
#include "shell/stove.hpp"

// What stands in a visited home, and what the visitor gets who taps it: the box, the furnace, a charm, the
// festival's bubble, and the owner's market stall.
class VisitYard : public Node {
public:
    VisitYard(Session& session, std::shared_ptr<OtherPlayer> player);

    // As the record says.
    void show();
    // A charm hops in from the side.
    void dropCharm();

private:
    void showChest();
    void pickCharm();
    void openBox();
    void robPills();
    void tellRobbery(bool isWon);
    void popBubble();
    void takeBubble();
    void visitStall();
    void flyIn(const Reward& found);

    Session& session;
    const std::shared_ptr<OtherPlayer> player;
    Stove& stove;
    Chest& chest;
    Image& iv_charm;
    Node& bubble;
    Armature& bubbleAnim;
    Node& shop_btn;
};
