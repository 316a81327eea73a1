#include "shell/quantity.hpp"

#include <algorithm>
#include <cmath>

Quantity::Quantity(Node& within, int most, std::function<void(int)> changed)
    : most(std::max(most, 0)), changed(std::move(changed)), slider(within.find<Slider>("slider")) {
    if (slider)
        slider->onChange([this](int value) {
            count = int(std::lround(double(value) * this->most / Slider::most));  // the nearest
            this->changed(count);
        });
    steps(within.find("btn_sub"), -1);
    steps(within.find("btn_add"), 1);
    setNumber(1);
}

// A tap is one step. While the button is held the steps follow each other and grow, so that large numbers are
// near, too.
void Quantity::steps(Node* button, int by) {
    if (!button) return;
    button->stopTimers();  // of a finger that counted something else
    button->onTouch([this, by](Node& sender, Touch phase) {
        constexpr double pause = 0.4, pace = 0.05;
        if (phase == Touch::moved) return;
        sender.stopTimers();
        if (phase == Touch::began) {
            run = 0;
            sender.after(pause, [this, by, &sender] {
                sender.every(pace, [this, by] {
                    const int length = run < 20 ? 1 : run < 40 ? 10 : 100;
                    run++;
                    setNumber(count + by * length);
                });
            });
        } else if (phase == Touch::ended && run == 0) {
            setNumber(count + by);
        }
    });
}

void Quantity::setNumber(int number) {
    count = std::clamp(number, 0, most);
    if (slider) slider->setValue(most > 0 ? int(double(Slider::most) * count / most) : 0);
    changed(count);
}
