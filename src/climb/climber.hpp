#pragma once

#include "shell/base_ui.hpp"

// The player on the map of a tower, seen from behind as in his fights.
class Climber : public BaseUI {
public:
    explicit Climber(Session& session);

    // Along the road, from point to point.
    void walk(const std::vector<Vec2>& way, float wait);

private:
    void dress();

    Node& figure = widget("figure");
};
