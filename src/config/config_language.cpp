#include "config/config_language.hpp"

#include <fmt/format.h>

TextValue::TextValue(double number) : written(fmt::format("{:.14g}", number)) {}

std::string formatText(std::string_view text, std::initializer_list<TextValue> values) {
    std::string filled;
    for (const TextValue& value : values) {
        const std::size_t place = text.find('&');
        if (place == std::string_view::npos) break;
        filled.append(text.substr(0, place)).append(value.text());
        text.remove_prefix(place + 1);
    }
    return filled.append(text);
}

std::string ConfigLanguage::fill(std::string_view key, std::initializer_list<TextValue> values) const {
    const LanguageRow* row = getVarByName(key);
    return row ? formatText(row->chs, values) : std::string(key);
}
