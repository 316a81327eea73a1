#include "core/utf8.hpp"

static size_t width(unsigned char lead) {
    if (lead < 0xC0 || lead > 0xFD) return 1;
    if (lead < 0xE0) return 2;
    if (lead < 0xF0) return 3;
    if (lead < 0xF8) return 4;
    return lead < 0xFC ? 5 : 6;
}

int UTF8::len(std::string_view text) {
    int count = 0;
    for (size_t i = 0; i < text.size(); i += width(static_cast<unsigned char>(text[i]))) ++count;
    return count;
}

std::string UTF8::sub(std::string_view text, int first, int count) {
    if (count < -1 || count == 0) return "";
    std::string result;
    int number = 1;
    for (size_t i = 0; i < text.size(); ++number) {
        const size_t size = width(static_cast<unsigned char>(text[i]));
        if (number >= first && (count == -1 || number < first + count)) result += text.substr(i, size);
        i += size;
    }
    return result;
}

char32_t UTF8::next(std::string_view& text) {
    constexpr char32_t broken = 0xFFFD;
    const auto lead = static_cast<unsigned char>(text.front());
    const size_t size = width(lead);
    text.remove_prefix(1);
    if (size == 1) return lead < 0x80 ? lead : broken;
    char32_t character = lead & (0x7F >> size);
    for (size_t i = 1; i < size; ++i) {
        if (text.empty() || (static_cast<unsigned char>(text.front()) & 0xC0) != 0x80) return broken;
        character = character << 6 | (static_cast<unsigned char>(text.front()) & 0x3F);
        text.remove_prefix(1);
    }
    return character <= 0x10FFFF ? character : broken;
}

void UTF8::append(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += char(character);
    } else if (character < 0x800) {
        text += char(0xC0 | character >> 6);
        text += char(0x80 | (character & 0x3F));
    } else if (character < 0x10000) {
        text += char(0xE0 | character >> 12);
        text += char(0x80 | (character >> 6 & 0x3F));
        text += char(0x80 | (character & 0x3F));
    } else {
        text += char(0xF0 | character >> 18);
        text += char(0x80 | (character >> 12 & 0x3F));
        text += char(0x80 | (character >> 6 & 0x3F));
        text += char(0x80 | (character & 0x3F));
    }
}
