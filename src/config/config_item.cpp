#include "config/config_item.hpp"

void ItemRow::complete() {
    if (const size_t place = description.find("{}"); place != description.npos)
        description.replace(place, 2, std::to_string(effect_value));
}

std::vector<const ItemRow*> ConfigItem::getVarByType(int type) const {
    return every([&](const ItemRow& row) { return row.type == type; });
}

std::vector<const ItemRow*> ConfigItem::getSaleEquipsByPos(int pos) const {
    std::vector<const ItemRow*> equips =
        every([&](const ItemRow& row) { return row.pos == pos && row.isTraded(); });
    std::stable_sort(equips.begin(), equips.end(),
                     [](const ItemRow* one, const ItemRow* other) { return one->level < other->level; });
    return equips;
}

std::optional<int> ConfigItemType::getOrderById(int type) const {
    const ItemTypeRow* row = getVarById(type);
    return row ? std::optional(row->bag_order) : std::nullopt;
}
