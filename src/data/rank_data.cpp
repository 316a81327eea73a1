#include "data/rank_data.hpp"

#include "data/cached_list_files.hpp"

void RankData::format(const Json& persons, std::int64_t edition, int ranking) {
    list.replace(listFrom<Person>(persons));
    list.save();
    self = {edition, ranking};
    files.saveData(selfFile, writeRecord(self));
}

void RankData::read(Seconds now) {
    list.read(now);
    readRecord(files.readData(selfFile), self);
}
