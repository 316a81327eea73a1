#include "config/tables.hpp"

#include "config/config_activity.hpp"
#include "config/config_equipment.hpp"
#include "config/config_guild.hpp"
#include "config/config_idle.hpp"
#include "config/config_item.hpp"
#include "config/config_language.hpp"
#include "config/config_market.hpp"
#include "config/config_pet.hpp"
#include "config/config_progress.hpp"
#include "config/config_shop.hpp"
#include "config/config_stage.hpp"
#include "config/config_vip.hpp"
#include "config/load_table.hpp"

template <class ConfigTable>
const ConfigTable& Tables::load(const Files& files, const std::string& name, TableFaults& faults) {
    auto* table = new ConfigTable;
    owned.emplace_back(static_cast<const AnyTable*>(table));
    loadTable(files, "config/" + name + ".tsv", *table, faults);
    if constexpr (requires { table->sort(); }) table->sort();
    return *table;
}

Tables::Tables(const Files& files, TableFaults& faults)
    : item(load<ConfigItem>(files, "item", faults)),
      itemType(load<ConfigItemType>(files, "item_type", faults)),
      itemMake(load<ConfigItemMake>(files, "item_make", faults)),
      drop(load<ConfigDrop>(files, "drop", faults)),
      goods(load<ConfigGoods>(files, "goods", faults)),
      reward(load<ConfigReward>(files, "reward", faults)),
      exchange(load<ConfigExchange>(files, "exchange", faults)),
      active(load<ConfigActive>(files, "active", faults)),
      pay(load<ConfigPay>(files, "pay", faults)),
      mission(load<ConfigMission>(files, "mission", faults)),
      share(load<ConfigShare>(files, "share", faults)),
      notification(load<ConfigNotification>(files, "notification", faults)),
      improve(load<ConfigImprove>(files, "improve", faults)),
      improveMaterial(load<ConfigImproveMaterial>(files, "improve_material", faults)),
      wash(load<ConfigWash>(files, "wash", faults)),
      arm(load<ConfigArm>(files, "arm", faults)),
      playerLevel(load<ConfigPlayerLevel>(files, "player_level", faults)),
      skill(load<ConfigSkill>(files, "skill", faults)),
      pulse(load<ConfigPulse>(files, "pulse", faults)),
      realm(load<ConfigRealm>(files, "realm", faults)),
      suck(load<ConfigSuck>(files, "suck", faults)),
      vip(load<ConfigVip>(files, "vip", faults)),
      tongLevel(load<ConfigTongLevel>(files, "tong_level", faults)),
      tongPosition(load<ConfigTongPosition>(files, "tong_position", faults)),
      tongGoods(load<ConfigTongGoods>(files, "tong_goods", faults)),
      peach(load<ConfigPeach>(files, "peach", faults)),
      tongFightTime(load<ConfigTongFightTime>(files, "tong_fight_time", faults)),
      tongAward(load<ConfigTongAward>(files, "tong_award", faults)),
      pet(load<ConfigPet>(files, "pet", faults)),
      petGrow(load<ConfigPetGrow>(files, "pet_grow", faults)),
      petLevel(load<ConfigPetLevel>(files, "pet_level", faults)),
      petSkill(load<ConfigPetSkill>(files, "pet_skill", faults)),
      petStar(load<ConfigPetStar>(files, "pet_star", faults)),
      tradePet(load<ConfigTradePet>(files, "trade_pet", faults)),
      tradeEquip(load<ConfigTradeEquip>(files, "trade_equip", faults)),
      area(load<ConfigArea>(files, "area", faults)),
      areaBoss(load<ConfigAreaBoss>(files, "area_boss", faults)),
      monster(load<ConfigMonster>(files, "monster", faults)),
      jjc(load<ConfigJjc>(files, "jjc", faults)),
      coal(load<ConfigCoal>(files, "coal", faults)),
      alchemy(load<ConfigAlchemy>(files, "alchemy", faults)),
      language(load<ConfigLanguage>(files, "language", faults)) {}
