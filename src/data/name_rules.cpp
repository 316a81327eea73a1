#include "data/name_rules.hpp"

#include <algorithm>
#include <string_view>

#include "core/utf8.hpp"

std::string NameRules::withoutBlanks(std::string typed) {
    for (const std::string_view blank : {" ", "\t", "\u3000"})
        for (size_t at; (at = typed.find(blank)) != typed.npos;) typed.erase(at, blank.size());
    return typed;
}

const char* NameRules::problemOf(const std::string& name, bool isReadable) {
    const int length = UTF8::len(name);
    if (length == 0) return "Name_2";
    if (!isReadable) return "Name_5";
    if (length < shortest) return "Name_3";
    return length > longest ? "Name_4" : nullptr;
}

bool NameRules::isName(const std::string& name) {
    const int length = UTF8::len(name);
    return length >= shortest && length <= longest &&
           std::none_of(name.begin(), name.end(), [](unsigned char c) {
               return c <= ' ' || c == 0x7f || c == '#' || c == '&' || c == '/';
           });
}
