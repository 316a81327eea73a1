#include "core/record_json.hpp"

void readFields(const Json& json, const RecordFields& fields, void* record) {
    if (!json.is_object()) return;
    for (auto entry = json.begin(); entry != json.end(); ++entry)
        if (const auto found = fields.find(entry.key()); found != fields.end())
            found->second.read(entry.value(), static_cast<char*>(record) + found->second.place);
}
