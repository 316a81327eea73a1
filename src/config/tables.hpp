#pragma once

#include <memory>
#include <string>
#include <vector>

class AnyTable;
class Files;
struct TableFault;
using TableFaults = std::vector<TableFault>;

// Every table of the game, read from "config/". The client and the server each have their own. Who reads a
// table includes its header, config_NAME.hpp: a new column compiles only them.
class Tables {
    std::vector<std::shared_ptr<const AnyTable>> owned;  // what the references stand for

    template <class ConfigTable>
    const ConfigTable& load(const Files& files, const std::string& name, TableFaults& faults);

public:
    // A broken file of a patch is reported and the next one of that name taken.
    Tables(const Files& files, TableFaults& faults);

    const class ConfigItem& item;
    const class ConfigItemType& itemType;
    const class ConfigItemMake& itemMake;
    const class ConfigDrop& drop;

    const class ConfigGoods& goods;
    const class ConfigReward& reward;
    const class ConfigExchange& exchange;

    const class ConfigActive& active;
    const class ConfigPay& pay;
    const class ConfigMission& mission;
    const class ConfigShare& share;
    const class ConfigNotification& notification;

    const class ConfigImprove& improve;
    const class ConfigImproveMaterial& improveMaterial;
    const class ConfigWash& wash;
    const class ConfigArm& arm;

    const class ConfigPlayerLevel& playerLevel;
    const class ConfigSkill& skill;
    const class ConfigPulse& pulse;
    const class ConfigRealm& realm;
    const class ConfigSuck& suck;
    const class ConfigVip& vip;

    const class ConfigTongLevel& tongLevel;
    const class ConfigTongPosition& tongPosition;
    const class ConfigTongGoods& tongGoods;
    const class ConfigPeach& peach;
    const class ConfigTongFightTime& tongFightTime;
    const class ConfigTongAward& tongAward;

    const class ConfigPet& pet;
    const class ConfigPetGrow& petGrow;
    const class ConfigPetLevel& petLevel;
    const class ConfigPetSkill& petSkill;
    const class ConfigPetStar& petStar;

    const class ConfigTradePet& tradePet;
    const class ConfigTradeEquip& tradeEquip;

    const class ConfigArea& area;
    const class ConfigAreaBoss& areaBoss;
    const class ConfigMonster& monster;
    const class ConfigJjc& jjc;

    const class ConfigCoal& coal;
    const class ConfigAlchemy& alchemy;

    const class ConfigLanguage& language;
};
