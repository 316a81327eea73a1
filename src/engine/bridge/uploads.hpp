#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What players give to others, made small enough to travel.

// The middle of a picture as a square JPEG; nothing when the content is no picture.
std::optional<std::string> squareJpeg(const std::string& content, int side);

// Speech as a sound file: a byte for each sample, as telephones do it.
constexpr int voiceRate = 8000;
std::string voiceFile(const std::vector<std::int16_t>& samples);
