#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "core/json.hpp"

// Records that read themselves from JSON and write themselves to it. A record lists its fields once:
//
//     struct Pet {
//         std::string id;
//         int level = 0;
//         std::vector<int> skills;
//
//         static void fields(auto&& field) {
//             field("id", &Pet::id);
//             field("level", &Pet::level);
//             field("skills", &Pet::skills);
//         }
//     };
//
// Reading sets only the fields that are present, which makes reading a patch over a record the merge. A
// number may travel as text; lists, maps and nested records are replaced whole. The time it takes grows with
// the patch.
//
// The functions below are in core/record_json.hpp, which only sources include.
template <class R>
concept Record = requires {
    R::fields([](std::string_view, auto) {});
};

template <Record R>
void readRecord(const Json& json, R& record);
template <Record R>
Json writeRecord(const R& record);
template <Record R>
R recordFrom(const Json& json);
// The records of a JSON list; anything else in it is left out.
template <Record R>
std::vector<R> listFrom(const Json& json);
// Any field's value.
template <class T>
void readValue(const Json& json, T& value);
template <class T>
Json writeValue(const T& value);

// Records found by one of their numbers, such as seats and slots. They travel as a list.
template <class R, int R::*number>
class NumberedRecords : public std::map<int, R> {
public:
    static constexpr auto key = number;
};
