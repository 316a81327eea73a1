#pragma once

#include <fmt/format.h>

#include "engine/ui/button.hpp"

// Gives a button another look of the kit, such as "btn_green", with its three states.
inline void setKitLook(Button& button, const std::string& look) {
    const auto state = [&look](int number) { return fmt::format("ui/kit/{}_{}", look, number); };
    button.setPictures(state(0), state(1), state(2));
}
