#pragma once

#include <string>

#include "core/utf8.hpp"
#include "engine/ui/label.hpp"

// The text of a question. A long one gets smaller letters, a very long one a higher window.
inline void setMessage(Label& label, Node& window, const std::string& text) {
    if (UTF8::len(text) > 20) label.setFontSize(26);
    label.setText(text);
    constexpr float room = 170;
    if (label.size().height > room)
        window.setSize({window.size().width, window.size().height + label.size().height - room});
}
