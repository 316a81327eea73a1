#pragma once

#include "config/table.hpp"

struct LanguageRow {
    std::string name;
    std::string chs;

    static void fields(auto&& field) {
        field("name", &LanguageRow::name);
        field("chs", &LanguageRow::chs);
    }
};

// Every text of the game by its key.
class ConfigLanguage : public Table<LanguageRow, &LanguageRow::name> {
public:
    const LanguageRow* getVarByName(std::string_view name) const { return getVarById(name); }
};
