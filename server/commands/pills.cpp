// Pills, and energy for ingots.

#include "server/commands.hpp"

#include "config/config_item.hpp"

namespace {

Json useItem(Player& self, World& world, int id) {
    const Item* pill = self.items.find(id);
    refuseIf(!pill || pill->use, ErrorCode::ITEM_IS_NULL);
    const ItemRow& row = *world.tables.item.getVarById(pill->tid);
    self.payItem(row.id, 1);
    switch (row.type) {
    case ItemType::expMedicine: self.giveExp(row.exp); return {{"exp", row.exp}};
    case ItemType::mpMedicine: self.giveEnergy(row.effect_value); return {{"execution", row.effect_value}};
    default: throw Refusal{ErrorCode::ITEM_USE_TYPE_ERR};
    }
}

// Fills the energy up, an ingot for each missing point.
Json buyEnergy(Player& self, World&) {
    const int missing = self.maxEnergy() - self.energy();
    self.payGold(missing);
    self.giveEnergy(missing);
    return {{"gold", missing}, {"addExe", missing}};
}

}  // namespace

void pillCommands(Commands& commands) {
    commands.on(Cmd::USE_ITEM, {"id"}, useItem);
    commands.on(Cmd::BUY_EXE, buyEnergy);
}
