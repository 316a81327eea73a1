#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "core/owner.hpp"

class Node;

// The short message that floats up in the middle of the screen and fades. It takes no touches and blocks
// nothing. Several come out one after the other, each below the last, on the scene that runs at its turn. At
// most three stand at once: the oldest makes room.
class ActionTip : public Owner {
public:
    // A finished text, not a key.
    void show(const std::string& text);

    static constexpr float usualRise = 150;
    // How far above the middle of the screen the first one rests: a fight has other free places.
    float rise = usualRise;

private:
    struct Room {
        std::weak_ptr<Node> tip;
        float top, height;
        int number;  // the oldest has the lowest
    };

    void release();
    void showTip(const std::string& text);
    void makeRoom();
    float roomFor(Node& bar);

    std::deque<std::string> waiting;
    std::vector<Room> standing;  // from the top down
    int shown = 0;
    bool isRunning = false;
};
