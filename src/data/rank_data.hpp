#pragma once

#include "data/cached_list.hpp"
#include "data/person.hpp"

// A ranking and the player's own place in it. It holds until the server has a new edition.
class RankData {
public:
    struct Self {
        std::int64_t oldTime = 0;  // the edition
        int ranking = 0;

        static void fields(auto&& field) {
            field("oldTime", &Self::oldTime);
            field("ranking", &Self::ranking);
        }
    };

    RankData(const PlayerFiles& files, std::string_view listFile, std::string_view selfFile)
        : list(files, {.file = std::string(listFile)}), files(files), selfFile(selfFile) {}

    CachedList<Person> list;
    Self self;

    void format(const Json& persons, std::int64_t edition, int ranking);
    void read(Seconds now);

private:
    const PlayerFiles& files;
    std::string_view selfFile;
};
