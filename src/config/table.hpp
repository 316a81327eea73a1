#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <concepts>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

// The tables of the game are text files that designers edit: UTF-8, cells parted by tabs, the first line
// names the columns, a line that starts with "#" is a comment, "\n" in a cell is a line break, an empty cell
// leaves the field at its default. The order of the columns is free.

// What is wrong with a table, and where.
struct TableFault {
    std::string file;
    int line = 0;  // counted from 1; 0 when the fault concerns the whole file
    std::string column;
    std::string value;
    std::string problem;

    std::string text() const;
};
using TableFaults = std::vector<TableFault>;

// Cells with joined numbers: "10021_1" is one entry, "10021_1|10022_3" a list of them.

struct ItemCount {
    int id = 0;
    int count = 0;
};
struct ItemDrop {
    int id = 0;
    int count = 0;
    int weight = 0;
};
struct WeightedValue {
    int value = 0;
    int weight = 0;
};
// A pet that is given or sold: its kind, growth and skill.
struct PetGift {
    int petId = 0;
    int grow = 0;
    int skillId = 0;
};

template <class Entry>
concept JoinedNumbers = std::same_as<Entry, ItemCount> || std::same_as<Entry, ItemDrop> ||
    std::same_as<Entry, WeightedValue> || std::same_as<Entry, PetGift>;

// Readers of a cell: false when the text is no such value.

bool readCell(std::string_view cell, int& value);
bool readCell(std::string_view cell, std::int64_t& value);
bool readCell(std::string_view cell, double& value);
bool readCell(std::string_view cell, std::string& value);
bool readNumbers(std::string_view cell, int* numbers, std::size_t count);

template <JoinedNumbers Entry>
bool readCell(std::string_view cell, Entry& entry) {
    std::array<int, sizeof(Entry) / sizeof(int)> numbers{};
    if (!readNumbers(cell, numbers.data(), numbers.size())) return false;
    entry = std::bit_cast<Entry>(numbers);
    return true;
}

template <JoinedNumbers Entry>
bool readCell(std::string_view cell, std::vector<Entry>& list) {
    for (std::size_t start = 0; start <= cell.size();) {
        const std::size_t end = std::min(cell.find('|', start), cell.size());
        if (!readCell(cell.substr(start, end - start), list.emplace_back())) return false;
        start = end + 1;
    }
    return true;
}

template <class Value>
bool readCell(std::string_view cell, std::optional<Value>& value) {
    return readCell(cell, value.emplace());
}

// A table file cut into cells, which stand in the order of the names asked for. The text must outlive it.
struct TableText {
    struct Line {
        int number;
        std::vector<std::string_view> cells;

        TableFault fault(const std::string& file, std::string_view column, std::string_view value,
                         const char* problem) const;
    };
    std::vector<Line> lines;

    TableText(std::string_view text, const std::string& file, const std::vector<std::string_view>& columns,
              TableFaults& faults);
};

// A table of whatever rows.
class AnyTable {
public:
    virtual ~AnyTable() = default;
    // Replaces what the table holds. False when something was wrong with the text; what could be read is
    // there then.
    virtual bool read(std::string_view text, const std::string& file, TableFaults& faults) = 0;
};

// The rows of one kind of record, found by their key in constant time. `Row` is a plain struct that lists
// its columns in `fields`, like the records of core/record.hpp. Rows never change, and pointers to them hold
// as long as the table lives.
template <class Row, auto key = &Row::id>
class Table : public AnyTable {
public:
    using Field = std::remove_cvref_t<decltype(std::declval<Row>().*key)>;
    // Texts as keys are looked up without making a string.
    using Key = std::conditional_t<std::is_same_v<Field, std::string>, std::string_view, Field>;

    Table() = default;
    Table(Table&&) = default;
    Table& operator=(Table&&) = default;

    bool read(std::string_view text, const std::string& file, TableFaults& faults) override;

    const Row* getVarById(const Key& id) const {
        const auto found = places.find(id);
        return found == places.end() ? nullptr : &rows[found->second];
    }
    // The row at a place of the current order, counted from 1.
    const Row* getVarByIndex(int position) const {
        return position < 1 || position > getSize() ? nullptr : order[position - 1];
    }
    // The first row, in the current order, whose field holds the value.
    template <class Value>
    const Row* getVarByCustom(Value Row::*field, const std::type_identity_t<Value>& value) const {
        return first([&](const Row& row) { return row.*field == value; });
    }
    int getSize() const { return static_cast<int>(order.size()); }
    // The line of the file that a row stands on.
    int lineOf(const Row& row) const { return lines[&row - rows.data()]; }
    // Every row, in the current order.
    const std::vector<const Row*>& all() const { return order; }

protected:
    template <class Test>
    const Row* first(Test test) const {
        const auto found =
            std::find_if(order.begin(), order.end(), [&](const Row* row) { return test(*row); });
        return found == order.end() ? nullptr : *found;
    }
    template <class Test>
    std::vector<const Row*> every(Test test) const {
        std::vector<const Row*> found;
        std::copy_if(order.begin(), order.end(), std::back_inserter(found),
                     [&](const Row* row) { return test(*row); });
        return found;
    }
    void sortBy(int Row::*field) {
        std::stable_sort(order.begin(), order.end(),
                         [field](const Row* one, const Row* other) { return one->*field < other->*field; });
    }

private:
    std::vector<Row> rows;
    std::vector<int> lines;
    std::vector<const Row*> order;
    std::unordered_map<Key, std::size_t> places;  // the same type for all tables: they compile faster
};

template <class Row, auto key>
bool Table<Row, key>::read(std::string_view text, const std::string& file, TableFaults& faults) {
    const std::size_t faultsBefore = faults.size();
    std::vector<std::string_view> names;
    Row::fields([&](std::string_view name, auto) { names.push_back(name); });

    const TableText table(text, file, names, faults);
    places.clear();
    order.clear();
    rows = std::vector<Row>(table.lines.size());
    lines.clear();
    for (const TableText::Line& line : table.lines) {
        Row& row = rows[lines.size()];
        auto cell = line.cells.begin();
        Row::fields([&](std::string_view name, auto field) {
            if (!cell->empty() && !readCell(*cell, row.*field))
                faults.push_back(line.fault(file, name, *cell, "not a value of this column"));
            ++cell;
        });
        if constexpr (requires { row.complete(); }) row.complete();
        if (Key(row.*key) == Key{})
            faults.push_back(line.fault(file, "", "", "a row without a key"));
        else if (!places.emplace(row.*key, lines.size()).second)
            faults.push_back(line.fault(file, "", line.cells[0], "the key is taken by an earlier row"));
        lines.push_back(line.number);
        order.push_back(&row);
    }
    return faults.size() == faultsBefore;
}
