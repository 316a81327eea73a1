#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

// The pixels of a PNG or JPEG file: rows of red, green, blue, alpha from the top.
struct Pixels {
    int width = 0, height = 0;
    bool hasAlpha = false;
    std::unique_ptr<std::uint8_t, void (*)(void*)> pixels{nullptr, nullptr};
};

// Nothing when the content is damaged, no picture or too large; `why` says so.
std::optional<Pixels> decodePicture(const std::string& content, std::string* why = nullptr);
// Width and height alone, without the work.
std::optional<Pixels> measurePicture(const std::string& content, std::string* why = nullptr);
