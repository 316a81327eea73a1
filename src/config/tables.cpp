#include "config/tables.hpp"

#include "core/files.hpp"

namespace {

template <class ConfigTable>
void load(const Files& files, const char* name, ConfigTable& table, TableFaults& faults) {
    const std::string file = std::string("config/") + name + ".tsv";
    bool found = false;
    files.readUntil(file, [&](const std::string& text, const std::filesystem::path& path) {
        found = true;
        table = ConfigTable();
        return table.read(text, path.string(), faults);
    });
    if (!found) faults.push_back({file, 0, "", "", "there is no such file"});
}

}  // namespace

Tables::Tables(const Files& files, TableFaults& faults) {
    load(files, "item", item, faults);
    load(files, "item_type", itemType, faults);
    load(files, "item_make", itemMake, faults);
    load(files, "drop", drop, faults);
    load(files, "goods", goods, faults);
    load(files, "reward", reward, faults);
    load(files, "exchange", exchange, faults);
    load(files, "active", active, faults);
    load(files, "pay", pay, faults);
    load(files, "mission", mission, faults);
    load(files, "share", share, faults);
    load(files, "notification", notification, faults);
    load(files, "improve", improve, faults);
    load(files, "improve_material", improveMaterial, faults);
    load(files, "wash", wash, faults);
    load(files, "arm", arm, faults);
    load(files, "player_level", playerLevel, faults);
    load(files, "skill", skill, faults);
    load(files, "pulse", pulse, faults);
    load(files, "realm", realm, faults);
    load(files, "suck", suck, faults);
    load(files, "vip", vip, faults);
    load(files, "tong_level", tongLevel, faults);
    load(files, "tong_position", tongPosition, faults);
    load(files, "tong_goods", tongGoods, faults);
    load(files, "peach", peach, faults);
    load(files, "tong_fight_time", tongFightTime, faults);
    load(files, "tong_award", tongAward, faults);
    load(files, "pet", pet, faults);
    load(files, "pet_grow", petGrow, faults);
    load(files, "pet_level", petLevel, faults);
    load(files, "pet_skill", petSkill, faults);
    load(files, "pet_star", petStar, faults);
    load(files, "trade_pet", tradePet, faults);
    load(files, "trade_equip", tradeEquip, faults);
    load(files, "area", area, faults);
    load(files, "area_boss", areaBoss, faults);
    load(files, "monster", monster, faults);
    load(files, "jjc", jjc, faults);
    load(files, "coal", coal, faults);
    load(files, "alchemy", alchemy, faults);
    load(files, "language", language, faults);
}
