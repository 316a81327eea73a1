#pragma once

#include "shell/session.hpp"

// A pet in its land, alive: it breathes, light swells behind it and petals fall. A layout gives it a node
// with "scene", "glow" and "big", and an "egg" where there may be no pet.
class PetStage {
public:
    PetStage(Session& session, Node& stage);

    void show(const Pet* pet);
    // Each time the screen enters.
    void live();
    void hop();
    void shakeHead();
    void land();                              // it has just come
    void leave(std::function<void()> ended);  // for the woods

    // Something stirs in an egg, again and again.
    static void rock(Node& egg, float pause);

    Node& stage;

private:
    Session& session;
    Image &scene, &big;
    Node& glow;
    Node* const egg;
    const PictureRef emptyLand;
    const float size, foot, light;  // as the layout has them
};
