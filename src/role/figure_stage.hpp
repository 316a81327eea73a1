#pragma once

#include "shell/figure.hpp"

// Where the player stands to be looked at: as large as the screen has room.
class FigureStage {
public:
    FigureStage(Session& session, Node& stage);

    // In this dress, with the wings that he wears.
    void show(int dressId);
    // The same, out of a soft flash.
    void change(int dressId);
    // He has put something on: light rises from the ground.
    void celebrate();
    void spreadWings();

private:
    void addLight(const std::string& picture, Vec2 place, Vec2 scale, Action action);

    Session& session;
    Node& stage;
    std::weak_ptr<Figure> figure;
    int dress = 0, wings = 0;  // that it wears
};
