#pragma once

#include <string>

#include "core/utf8.hpp"
#include "engine/ui/label.hpp"

// The text of a question: long ones get smaller letters.
inline void setMessage(Label& label, const std::string& text) {
    if (UTF8::len(text) > 20) label.setFontSize(26);
    label.setText(text);
}
