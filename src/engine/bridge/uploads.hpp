#pragma once

#include <optional>
#include <string>

// What players give to others, made small enough to travel.

// The middle of a picture as a square JPEG; nothing when the content is no picture.
std::optional<std::string> squareJpeg(const std::string& content, int side);
