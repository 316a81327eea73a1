#pragma once

#include "data/pvp_role.hpp"
#include "shell/base_ui.hpp"

// Three opponents on a stand that a finger turns. A tap on one opens his card.
class ArenaStand : public Node {
public:
    explicit ArenaStand(Session& session);

    // They come in from the right, and those who were there leave to the left: in view of the player, or at
    // once.
    void show(const std::vector<PvpRole>& roles, bool inView = false);
    // The one to be challenged; none when the stand is empty.
    const PvpRole* inFront() const;

private:
    struct Standing {
        PvpRole role;
        int place;
        std::shared_ptr<Node> figure;
    };
    struct Place {
        Vec2 at;
        float scale;
    };

    static Place placeAt(float place);
    // How far the finger has moved, as a share of that way, from -1 to 1.
    float pulled(float way) const;
    void turn(float places);
    void release();

    Session& session;
    std::vector<Standing> standing;
};
