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
    if (Node* sub = within.find("btn_sub")) sub->onClick([this] { setNumber(count - 1); });
    if (Node* add = within.find("btn_add")) add->onClick([this] { setNumber(count + 1); });
    setNumber(1);
}

void Quantity::setNumber(int number) {
    count = std::clamp(number, 0, most);
    if (slider) slider->setValue(most > 0 ? int(double(Slider::most) * count / most) : 0);
    changed(count);
}
