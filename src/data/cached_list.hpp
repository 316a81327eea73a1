#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "core/record.hpp"
#include "core/time_utils.hpp"
#include "data/player_files.hpp"

// What is special about a cached list.
template <class Entry>
struct ListRules {
    std::string file = {};  // empty: only in memory
    size_t limit = 0;       // 0: none
    // Whether a new entry ends an older one.
    std::function<bool(const Entry& entry, const Entry& older)> replaces = {};
    // Whether an entry is dropped when the list is read back.
    std::function<bool(const Entry& entry, Seconds now)> ended = {};
};

// To and from a file of the player's; see data/cached_list_files.hpp.
template <Record Entry>
void saveList(const PlayerFiles& files, const std::string& name, const std::vector<Entry>& entries);
template <Record Entry>
std::vector<Entry> readList(const PlayerFiles& files, const std::string& name);

// A list that the server fills piece by piece, kept in memory and, if it has a file, between sign-ins.
template <Record Entry>
class CachedList {
public:
    CachedList(const PlayerFiles& files, ListRules<Entry> rules) : files(files), rules(std::move(rules)) {}

    // For lists with the newest in front.
    void putFirst(Entry entry) {
        if (rules.replaces) eraseIf([&](const Entry& older) { return rules.replaces(entry, older); });
        entries.insert(entries.begin(), std::move(entry));
        if (rules.limit && entries.size() > rules.limit) entries.pop_back();
    }
    void append(Entry entry) { entries.push_back(std::move(entry)); }
    void replace(std::vector<Entry> all) { entries = std::move(all); }
    template <class Test>
    bool eraseIf(Test test) {
        return std::erase_if(entries, test) > 0;
    }

    void save() const {
        if (!rules.file.empty()) saveList(files, rules.file, entries);
    }
    void read(Seconds now) {
        if (rules.file.empty()) return;
        entries = readList<Entry>(files, rules.file);
        clean(now);
    }
    // Drops what has ended.
    void clean(Seconds now) {
        if (rules.ended && eraseIf([&](const Entry& entry) { return rules.ended(entry, now); })) save();
    }
    bool isStored() const { return !rules.file.empty() && files.exists(rules.file); }
    void deleteFile() const {
        if (!rules.file.empty()) files.deleteData(rules.file);
    }

    template <class Test>
    const Entry* find(Test test) const {
        const auto found = std::find_if(entries.begin(), entries.end(), test);
        return found == entries.end() ? nullptr : &*found;
    }
    const Entry* first() const { return entries.empty() ? nullptr : &entries.front(); }
    const std::vector<Entry>& all() const { return entries; }
    std::vector<Entry>& all() { return entries; }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    const Entry& operator[](size_t position) const { return entries[position]; }

private:
    const PlayerFiles& files;
    ListRules<Entry> rules;
    std::vector<Entry> entries;
};
