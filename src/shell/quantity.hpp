#pragma once

#include <algorithm>
#include <functional>

#include "engine/ui/bar.hpp"

// How many: a slider between a minus and a plus button, from none to `most`. It begins with one. A button
// that is held runs on, ever faster. The fragment "quantity" has the three in their places, called slider,
// btn_sub and btn_add.
class Quantity {
public:
    // `changed` also runs at once.
    Quantity(Node& within, int most, std::function<void(int number)> changed);
    Quantity(const Quantity&) = delete;
    Quantity& operator=(const Quantity&) = delete;

    int number() const { return count; }
    void setNumber(int number);
    // There are more of them now, or fewer. As many as possible stay chosen.
    void setMost(int number) {
        most = std::max(number, 0);
        setNumber(count);
    }

private:
    void steps(Node* button, int by);

    int most;
    const std::function<void(int)> changed;
    Slider* const slider;
    int count = 0;
    int run = 0;  // steps since a button was pressed
};
