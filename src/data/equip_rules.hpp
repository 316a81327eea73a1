#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/table.hpp"
#include "data/item.hpp"

// What strengthening, washing and melting equipment take and bring. The client shows it, the server does it.

namespace EquipRules {
inline constexpr int wingSlot = 4;
inline constexpr int topLevel = 10;
inline constexpr int pieces = 5;    // that are melted at once
inline constexpr int precious = 4;  // the quality from which on one asks before something is gone
// Kinds of items.
inline constexpr int strongStone = 10044;   // strengthens
inline constexpr int protectStone = 10045;  // a failure keeps the level
inline constexpr int washStone = 10047;     // rolls the special attributes anew
}  // namespace EquipRules

// ---- Strengthening

bool isEquipStrongMax(const Item& piece);
int getEquipStrongNextLevel(const Item& piece);
// A failure takes a level away, unless a protect stone is used.
bool isEquipStrongMayLevelDown(const Item& piece);
std::int64_t getEquipStrongMoney(const Item& piece);
// What one attempt takes; no count for what can't be strengthened, as wings.
ItemCount getEquipStrongItemIdAndCount(const Item& piece, const ConfigImproveMaterial& materials);
inline bool isEquipCanStrong(const Item& piece, const ConfigImproveMaterial& materials) {
    return getEquipStrongItemIdAndCount(piece, materials).count > 0;
}
// How much the next level adds to the main attribute.
int getEquipStrongAddAttribute(const Item& piece, const ConfigImprove& improve);

// ---- Washing

// A new roll is too good to be lost without a question.
bool isWashPrecious(const Item& piece, const ConfigWash& wash);

// ---- Melting

// Whether one asks before the piece is gone.
bool isPrecious(const Item& piece);

struct MeltYield {
    std::vector<ItemCount> materials;  // by rising id, strengthening stones last
    std::int64_t money = 0;
};
MeltYield getEquipGCMaterialsAndMoney(const std::vector<const Item*>& pieces, const ConfigItemMake& recipes);
// The pieces that are melted first, out of those in the bag.
std::vector<const Item*> getEquipsToGC(const std::vector<const Item*>& bag);
