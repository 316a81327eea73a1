#include "config/tables.hpp"

#include "config/load_table.hpp"

Tables::Tables(const Files& files, TableFaults& faults) {
    const auto load = [&](const std::string& name, auto& table) {
        loadTable(files, "config/" + name + ".tsv", table, faults);
    };
    load("item", item);
    load("item_type", itemType);
    load("item_make", itemMake);
    load("drop", drop);
    load("goods", goods);
    load("reward", reward);
    load("exchange", exchange);
    load("active", active);
    load("pay", pay);
    load("mission", mission);
    load("share", share);
    load("notification", notification);
    load("improve", improve);
    load("improve_material", improveMaterial);
    load("wash", wash);
    load("arm", arm);
    load("player_level", playerLevel);
    load("skill", skill);
    load("pulse", pulse);
    load("realm", realm);
    load("suck", suck);
    load("vip", vip);
    load("tong_level", tongLevel);
    load("tong_position", tongPosition);
    load("tong_goods", tongGoods);
    load("peach", peach);
    load("tong_fight_time", tongFightTime);
    load("tong_award", tongAward);
    load("pet", pet);
    load("pet_grow", petGrow);
    load("pet_level", petLevel);
    load("pet_skill", petSkill);
    load("pet_star", petStar);
    load("trade_pet", tradePet);
    load("trade_equip", tradeEquip);
    load("area", area);
    load("area_boss", areaBoss);
    load("monster", monster);
    load("jjc", jjc);
    load("coal", coal);
    load("alchemy", alchemy);
    load("language", language);
}
