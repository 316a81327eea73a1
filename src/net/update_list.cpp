#include "net/update_list.hpp"

#include "core/string_utils.hpp"

std::vector<UpdateEntry> parseUpdateList(std::string_view text) {
    std::vector<UpdateEntry> entries;
    for (size_t end; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1)) {
        std::string line(text.substr(0, end));
        std::erase(line, '\r');
        std::string fields[6];  // the last one takes the rest of the line
        size_t start = 0;
        for (std::string& field : fields) {
            const size_t stop = &field == &fields[5] ? line.npos : line.find('#', start);
            field = line.substr(start, stop - start);
            if (stop == line.npos) break;
            start = stop + 1;
        }
        if (const auto version = StringUtils::number(fields[1]))
            entries.push_back({fields[0], StringUtils::toInt(*version), fields[2], fields[3], fields[5]});
    }
    return entries;
}

std::string checkImportantUpdate(const std::vector<UpdateEntry>& entries) {
    for (const UpdateEntry& entry : entries)
        if (!entry.description.empty()) return entry.description;
    return "";
}
