#pragma once

#include <string>
#include <string_view>

#include "engine/ui/label.hpp"

// For rows and cards of which some layouts have fewer parts than others: only a part that is there is filled.
template <class Widget, class Fill>
void with(Node& view, std::string_view name, const Fill& fill) {
    if (auto* part = view.find<Widget>(name)) fill(*part);
}

inline void write(Node& view, std::string_view name, const std::string& text) {
    with<Label>(view, name, [&](Label& label) { label.setText(text); });
}
