#pragma once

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

class Files;

// Every table of the game, read from "config/". The client and the server each have their own.
struct Tables {
    // A broken file of a patch is reported and the next one of that name taken.
    Tables(const Files& files, TableFaults& faults);

    ConfigItem item;
    ConfigItemType itemType;
    ConfigItemMake itemMake;
    ConfigDrop drop;

    ConfigGoods goods;
    ConfigReward reward;
    ConfigExchange exchange;

    ConfigActive active;
    ConfigPay pay;
    ConfigMission mission;
    ConfigShare share;
    ConfigNotification notification;

    ConfigImprove improve;
    ConfigImproveMaterial improveMaterial;
    ConfigWash wash;
    ConfigArm arm;

    ConfigPlayerLevel playerLevel;
    ConfigSkill skill;
    ConfigPulse pulse;
    ConfigRealm realm;
    ConfigSuck suck;
    ConfigVip vip;

    ConfigTongLevel tongLevel;
    ConfigTongPosition tongPosition;
    ConfigTongGoods tongGoods;
    ConfigPeach peach;
    ConfigTongFightTime tongFightTime;
    ConfigTongAward tongAward;

    ConfigPet pet;
    ConfigPetGrow petGrow;
    ConfigPetLevel petLevel;
    ConfigPetSkill petSkill;
    ConfigPetStar petStar;

    ConfigTradePet tradePet;
    ConfigTradeEquip tradeEquip;

    ConfigArea area;
    ConfigAreaBoss areaBoss;
    ConfigMonster monster;
    ConfigJjc jjc;

    ConfigCoal coal;
    ConfigAlchemy alchemy;

    ConfigLanguage language;
};
