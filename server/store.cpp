#include "server/store.hpp"

Store::Store(const std::filesystem::path& file) : database(file) {
    database.run(
        "CREATE TABLE IF NOT EXISTS record (kind TEXT, owner INTEGER, id INTEGER, body TEXT,"
        " PRIMARY KEY (kind, owner, id)) WITHOUT ROWID");
    database.run("CREATE TABLE IF NOT EXISTS world (name TEXT PRIMARY KEY, value) WITHOUT ROWID");
    savedId = lastId = number("lastId");
}

std::int64_t Store::number(std::string_view name) {
    std::int64_t value = 0;
    database.each(
        "SELECT value FROM world WHERE name = ?", [&](const Database::Row& row) { value = row.number(0); },
        name);
    return value;
}

void Store::setNumber(std::string_view name, std::int64_t value) {
    database.run("REPLACE INTO world VALUES (?, ?)", name, value);
}

void Store::commit() {
    for (Part* part : touched) part->prepare();
    if (touched.empty() && savedId == lastId) return;
    database.begin();
    try {
        for (Part* part : touched) part->save();
        if (savedId != lastId) setNumber("lastId", lastId);
        database.commit();
    } catch (...) {
        database.rollback();
        throw;
    }
    savedId = lastId;
    touched.clear();
}

void Store::rollback() {
    const std::set<Part*> changed = std::move(touched);
    touched.clear();
    lastId = savedId;
    for (Part* part : changed) part->forget();
}
