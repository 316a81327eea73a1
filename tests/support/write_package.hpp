#pragma once

#include <zip.h>

#include <filesystem>
#include <string>
#include <vector>

// An update package with these names and contents.
inline void writePackage(const std::filesystem::path& path,
                         const std::vector<std::pair<std::string, std::string>>& entries) {
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& [name, text] : entries)
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    zip_close(archive);
}
