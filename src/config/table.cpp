#include "config/table.hpp"

#include <fmt/format.h>

#include <charconv>

namespace {

template <class Number>
bool readNumber(std::string_view cell, Number& value) {
    const char* end = cell.data() + cell.size();
    const auto [stop, error] = std::from_chars(cell.data(), end, value);
    return error == std::errc() && stop == end;
}

std::vector<std::string_view> split(std::string_view line, char separator) {
    std::vector<std::string_view> parts;
    for (std::size_t start = 0; start <= line.size();) {
        const std::size_t end = std::min(line.find(separator, start), line.size());
        parts.push_back(line.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

}  // namespace

std::string TableFault::text() const {
    std::string place = file;
    if (line > 0) place += fmt::format(":{}", line);
    if (!column.empty()) place += fmt::format(", column {}", column);
    return value.empty() ? fmt::format("{}: {}", place, problem)
                         : fmt::format("{}: \"{}\": {}", place, value, problem);
}

bool readCell(std::string_view cell, int& value) { return readNumber(cell, value); }
bool readCell(std::string_view cell, std::int64_t& value) { return readNumber(cell, value); }
bool readCell(std::string_view cell, double& value) { return readNumber(cell, value); }

bool readCell(std::string_view cell, std::string& value) {
    value = cell;
    for (std::size_t at = 0; (at = value.find("\\n", at)) != std::string::npos; at++)
        value.replace(at, 2, "\n");
    return true;
}

bool readNumbers(std::string_view cell, int* numbers, std::size_t count) {
    const std::vector<std::string_view> parts = split(cell, '_');
    if (parts.size() != count) return false;
    return std::all_of(parts.begin(), parts.end(),
                       [&](std::string_view part) { return readCell(part, *numbers++); });
}

TableFault TableText::Line::fault(const std::string& file, std::string_view column, std::string_view value,
                                  const char* problem) const {
    return {file, number, std::string(column), std::string(value), problem};
}

TableText::TableText(std::string_view text, const std::string& file,
                     const std::vector<std::string_view>& columns, TableFaults& faults) {
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);  // spreadsheets like to begin a file with this mark

    std::vector<std::size_t> places;  // where the cell of each wanted column stands in a line
    std::size_t width = 0;
    int number = 0;
    for (std::string_view line : split(text, '\n')) {
        number++;
        if (line.ends_with('\r')) line.remove_suffix(1);
        if (line.empty() || line.starts_with('#')) continue;

        std::vector<std::string_view> cells = split(line, '\t');
        if (width == 0) {
            width = cells.size();
            for (std::string_view column : columns) {
                const auto found = std::find(cells.begin(), cells.end(), column);
                if (found == cells.end())
                    faults.push_back({file, number, std::string(column), "", "the column is missing"});
                places.push_back(found - cells.begin());
            }
            for (std::string_view name : cells) {
                if (std::find(columns.begin(), columns.end(), name) == columns.end()) {
                    faults.push_back({file, number, std::string(name), "", "no such column"});
                }
            }
            continue;
        }
        if (cells.size() != width) {
            faults.push_back({file, number, "", std::string(cells[0]),
                              fmt::format("{} cells instead of {}", cells.size(), width)});
        }
        Line& ordered = lines.emplace_back(Line{number, {}});
        for (std::size_t place : places) ordered.cells.push_back(place < cells.size() ? cells[place] : "");
    }
    if (lines.empty()) faults.push_back({file, 0, "", "", "the table has no rows"});
}
