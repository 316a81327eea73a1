#include "economy.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "config/config_activity.hpp"
#include "config/config_equipment.hpp"
#include "config/config_idle.hpp"
#include "config/config_item.hpp"
#include "config/config_pet.hpp"
#include "config/config_progress.hpp"
#include "config/config_stage.hpp"
#include "data/fight/fight_rules.hpp"
#include "data/fight/fighters.hpp"
#include "data/task_data.hpp"

namespace {

constexpr int levelCap = 90;
constexpr int silver = 1, ingots = 2;
constexpr int energyPill = 10033, breakthroughPill = 10023, petCharm = 10031;
constexpr int dailyTask = 2, guildTask = 6;

// What the player does. The fights are real ones: he tries the next floor and the next boss until one beats
// him, then earns on those behind him, and comes back stronger.
struct Habits {
    int energyOfVisit = 20;  // a full bar each time
    int energyOfPill = 20;
    std::vector<int> hoursPractised{8, 4, 4};  // since the last visit
    int bossesOfVisit = 2;
    int minesOfDay = 2;
    double furnaceHours = 16;
    double furnaceSpeed = 7;  // two servants at the fire
    // How often a day brings what tasks count.
    std::map<std::string, double> events{{"arrest", 2}, {"arenaWin", 7},  {"like", 5},       {"openBox", 5},
                                         {"dress", 1},  {"petGet", 1},    {"petMerge", 0.5}, {"friend", 1},
                                         {"donate", 1}, {"peachPick", 1}, {"peachInfuse", 3}};
};

class Player {
public:
    Player(const Tables& tables, const ServerTables& server) : tables(tables), server(server) {
        me.sex = GameConst::PLAYER_MALE;
        me.level = me.armLevel = 1;
        me.ski = strikesAll;
        for (const NewPlayerRow* row : server.newPlayer.all()) {
            if (row->kind == "item") take(row->item, row->amount);
        }
        std::set<int> later;
        for (const MissionRow* row : tables.mission.all()) later.insert(row->next_id);
        for (const MissionRow* row : tables.mission.all())
            if (!later.contains(row->id) && row->type != dailyTask) open.push_back(row);
    }

    void liveDay(int day) {
        for (auto& [event, times] : habits.events) counted[event] += times;
        for (std::size_t visit = 0; visit < habits.hoursPractised.size(); visit++) {
            const double hours = day == 1 && visit == 0 ? 4 : habits.hoursPractised[visit];
            gain(yieldOf(me.level).practiceExp * hours / 4);
            fight(habits.energyOfVisit);
            spend();
            claimTasks();
        }
        for (; items[energyPill] >= 1; items[energyPill]--) fight(habits.energyOfPill);
        refine();
        winArena();
        mine();
        finishDailyTasks();
        spend();
        claimTasks();
    }

    std::string summary(int day) const {
        const auto name = [](const auto* row) { return row ? row->name : std::string("–"); };
        return fmt::format("| {} | {} | {} | {} | {} | {} | {} | {:.0f} | {:.0f} | {:.0f} | {:.0f} |\n", day,
                           me.level, me.stage, me.stageBoss, name(tables.realm.getVarById(me.realm)),
                           name(tables.pulse.getVarById(me.pulseId)), me.armLevel, earned.at(silver) / 1000,
                           earned.at(ingots), earned.at(10030), earned.at(10021));
    }

private:
    const LevelYieldRow& yieldOf(int ofLevel) const { return *server.levelYield.getVarById(ofLevel); }

    void take(int item, double amount) {
        items[item] += amount;
        earned[item] += amount;
    }
    bool pay(int item, double amount) {
        if (items[item] < amount) return false;
        items[item] -= amount;
        return true;
    }
    void gain(double more) {
        exp += more;
        for (; me.level < levelCap && exp >= tables.playerLevel.getVarByIndex(me.level)->exp; me.level++)
            exp -= tables.playerLevel.getVarByIndex(me.level)->exp;
    }

    // Things from a list that falls as a whole, and those that each have a chance of their own.
    void drop(const std::vector<ItemDrop>& list, const std::vector<WeightedValue>& times,
              const std::vector<ItemDrop>& extra) {
        double count = 0, odds = 0, weights = 0;
        for (const WeightedValue& entry : times) count += entry.value * entry.weight, odds += entry.weight;
        for (const ItemDrop& entry : list) weights += entry.weight;
        for (const ItemDrop& entry : list)
            take(entry.id, entry.count * entry.weight / weights * count / odds);
        for (const ItemDrop& entry : extra) take(entry.id, entry.count * entry.weight / 10000.0);
    }

    // As a person fights: he heals when it gets tight, and else hits as many as he can.
    bool wins(BattleData battle) {
        FightRules fight(std::move(battle), tables, drawFrom(random));
        const Fighter& own = *fight.data.getPlayerBySide(OWN_SIDE);
        do {
            const bool isTight = own.hp < own.maxHp * 0.4;
            for (const int type : {isTight ? healsAll : strikesAll, strikesOne})
                if (const SkillRow* skill = tables.skill.getVarByLevelAndType(skills[type], type);
                    skill && own.skills.empty() && own.anger >= skill->fury)
                    fight.setCastSkill(skill->id);
        } while (fight.getNextRoundData());
        return fight.winner() == OWN_SIDE;
    }
    // The next stage, if it is open and gives way; else the last one that did.
    template <class Row>
    const Row* fightOn(const Table<Row>& stages, int& cleared, bool& isStuck, auto battle) {
        const Row* next = isStuck ? nullptr : stages.getVarByIndex(cleared + 1);
        if (!next || me.level < next->needLevel) return stages.getVarByIndex(cleared);
        isStuck = !wins(battle(me, *next, tables, 0));
        if (isStuck) return nullptr;
        cleared++;
        return next;
    }

    void fight(int energy) {
        bool isStuck = false;
        for (int bosses = habits.bossesOfVisit; bosses > 0 && energy >= 5; bosses--) {
            energy -= 5;
            const AreaBossRow* row = fightOn(tables.areaBoss, me.stageBoss, isStuck, bossBattle);
            if (!row) continue;
            counted["bossWin"]++;
            const double won = row->exp * row->level * server.rules.bossExpPerLevel;
            gain(won);
            train(won * server.rules.bossPetShare);
            take(silver, row->money * std::sqrt(row->level) * server.rules.bossMoneyPerRoot);
            const DropRow& drops = *tables.drop.getVarById(row->level);
            drop(drops.drop2, drops.dropValue2, tables.drop.getVarById(9999)->drop2);
        }
        isStuck = false;
        for (; energy > 0; energy--) {
            const AreaRow* row = fightOn(tables.area, me.stage, isStuck, storyBattle);
            if (!row) continue;
            counted["stageWin"]++;
            const LevelYieldRow& yield = yieldOf(row->level);
            gain(yield.stageExp);
            train(yield.petExp);
            take(silver, yield.stageMoney);
            const DropRow& drops = *tables.drop.getVarById(row->level);
            drop(drops.drop1, drops.dropValue1, tables.drop.getVarById(8888)->drop1);
        }
    }

    void train(double more) {
        for (std::optional<Pet>* pet : {&me.FRole, &me.SRole}) {
            if (!*pet) continue;
            double& exp = petExp[pet == &me.SRole];
            exp += more;
            for (const PetLevelRow* row;
                 (row = tables.petLevel.getVarByIndex((*pet)->level)) && exp >= row->exp; (*pet)->level++)
                exp -= row->exp;
        }
    }

    // Each charm calls three pets, and the best two of all fight along.
    void callPets() {
        const auto& kinds = tables.pet.all();
        const auto& abilities = tables.petSkill.all();
        for (; items[petCharm] >= 1; items[petCharm]--)
            for (int offer = 0; offer < 3; offer++) {
                const PetRow& kind = *kinds[random.between(0, int(kinds.size()) - 1)];
                int drawn = random.between(1, 100), grow = 0;
                for (const auto& [least, most, share] : kind.bands())
                    if (drawn > 0 && (drawn -= share) <= 0) grow = random.between(least, most);
                const int ability = abilities[random.between(0, int(abilities.size()) / 4 - 1) * 4]->id;
                std::optional<Pet>& worse =
                    !me.FRole || (me.SRole && me.FRole->grow < me.SRole->grow) ? me.FRole : me.SRole;
                // A new one has to grow up first.
                if (worse && grow < worse->grow + 10 + worse->level / 2) continue;
                petExp[&worse == &me.SRole] = 0;
                worse = Pet{.roleId = kind.id, .grow = grow, .skills = {ability}};
            }
    }

    // Makes and wears whatever is better than what he has.
    void forge() {
        for (const ItemMakeRow* recipe : tables.itemMake.all()) {
            const ItemRow* made = tables.item.getVarById(recipe->item_id);
            if (items[recipe->stone_id] < 1 || !made || me.level < made->level) continue;
            const auto worn = std::find_if(me.equipments.begin(), me.equipments.end(),
                                           [&](const Item& item) { return item.pos == made->pos; });
            if (worn != me.equipments.end() && worn->row->level >= made->level) continue;
            const double tries = 100.0 / recipe->prop;
            if (items[silver] < recipe->money * tries ||
                std::any_of(recipe->material.begin(), recipe->material.end(),
                            [&](const ItemCount& part) { return items[part.id] < part.count * tries; }))
                continue;
            pay(silver, recipe->money * tries);
            pay(recipe->stone_id, 1);
            for (const ItemCount& part : recipe->material) pay(part.id, part.count * tries);
            if (worn != me.equipments.end()) me.equipments.erase(worn);
            me.equipments.push_back({.tid = made->id, .pos = made->pos, .row = made});
        }
    }

    // Keeps the furnace at the pill that opens the next meridian, or at what that pill is made of.
    void refine() {
        double work = habits.furnaceHours * 3600 * habits.furnaceSpeed;
        const PulseRow* next = tables.pulse.getVarById(me.pulseId + 1);
        while (next) {
            const AlchemyRow* recipe = tables.alchemy.getVarByItemId(next->item);
            const auto missing = [&](const AlchemyRow& row) -> const ItemCount* {
                for (const ItemCount& part : row.material)
                    if (items[part.id] < part.count) return &part;
                return nullptr;
            };
            for (const ItemCount* part; recipe && (part = missing(*recipe));)
                recipe = tables.alchemy.getVarByItemId(part->id);
            if (!recipe || me.level < recipe->need_level || work < recipe->need_time ||
                !pay(silver, recipe->need_money)) {
                return;
            }
            work -= recipe->need_time;
            counted["alchemy"]++;
            for (const ItemCount& part : recipe->material) pay(part.id, part.count);
            take(recipe->item_id, (recipe->min_num + recipe->max_num) / 2.0);
            if (recipe->item_id != next->item) continue;
            const double fed = std::min(std::floor(items[next->item]), double(next->value - me.pulseValue));
            pay(next->item, fed);
            me.pulseValue += int(fed);
            if (me.pulseValue < next->value) continue;
            me.pulseValue = 0;
            next = tables.pulse.getVarById(++me.pulseId + 1);
        }
    }

    void winArena() {
        const double wins = habits.events["arenaWin"];
        const auto reward = [&](const JjcRow& row) {
            take(silver, std::floor(row.money * std::sqrt(me.level) * 5));
            take(ingots, row.gold);
            take(row.item1, row.itemCount1);
        };
        for (const JjcRow* row : tables.jjc.all()) {
            if (row->type == 1 && wins >= row->win) reward(*row);
            if (row->type == 2 && row->step == arenaStep && counted["arenaWin"] >= row->win) {
                reward(*row);
                arenaStep++;
            }
        }
    }

    void mine() {
        if (me.level < 10) return;
        double odds = 0;
        for (const CoalRow* row : tables.coal.all()) odds += row->prob;
        for (const CoalRow* row : tables.coal.all())
            take(row->item_id, habits.minesOfDay * row->amount * row->prob / odds);
    }

    void finishDailyTasks() {
        for (const MissionRow* row : tables.mission.all()) {
            if (row->type != dailyTask) continue;
            gain(getTaskExp(*row, me.level));
            take(row->bonus_item1.id, row->bonus_item1.count);
        }
    }

    // Skills, the realm, the weapon, pets and ornaments, as far as things and silver reach.
    void spend() {
        callPets();
        forge();
        for (int type = 1; type <= 3; type++) {
            const SkillRow* next = tables.skill.getVarByLevelAndType(skills[type] + 1, type);
            if (next && me.level >= next->study && items[silver] >= next->money &&
                pay(next->item, next->count)) {
                pay(silver, next->money);
                if (const SkillRow* old = tables.skill.getVarByLevelAndType(skills[type]++, type))
                    std::erase(me.skills, old->id);
                me.skills.push_back(next->id);
            }
        }
        const RealmRow* next = tables.realm.getVarById(me.realm + 1);
        while (next && me.level >= next->level && me.pulseId >= next->pulse && pay(breakthroughPill, 1)) {
            realmValue += (next->minSkill + next->maxSkill) / 2.0;
            if (realmValue < 100) continue;
            realmValue = 0;
            next = tables.realm.getVarById(++me.realm + 1);
        }
        for (const auto& [spirit, value] :
             {std::pair(10024, &ArmRow::white), {10025, &ArmRow::blue}, {10026, &ArmRow::violet}}) {
            const ArmRow* arm = tables.arm.getVarByLevel(me.armLevel);
            while (items[spirit] >= 1 && tables.arm.getVarByLevel(me.armLevel + 1) &&
                   pay(silver, arm->money)) {
                pay(spirit, 1);
                armExp += arm->*value;
                if (armExp < arm->exp) continue;
                armExp -= arm->exp;
                arm = tables.arm.getVarByLevel(++me.armLevel);
            }
        }
    }

    bool isDone(const MissionRow& row) {
        if (me.level < row.condition_level) return false;
        switch (row.style) {
        case 0: return counted[server.missionEvent.getVarById(row.id)->event] - start[row.id] >= row.amount;
        case 1: return skills[tables.skill.getVarById(row.amount)->type] > 0;
        case 2: return me.stage >= row.amount;
        case 3: return me.level >= row.amount;
        case 4: return me.pulseId >= row.amount;
        case 5: return me.realm >= row.amount;
        case 6: return me.armLevel >= row.amount;
        default: return false;  // the growth of the weapon is pure luck
        }
    }

    void claimTasks() {
        for (const MissionRow*& row : open) {
            // The guild hands out a task at a time, and one a day is what most people do.
            for (int claimed = 0; row && isDone(*row) && (row->type != guildTask || claimed == 0);
                 claimed++) {
                gain(row->bonus_exp);
                take(silver, row->bonus_money);
                take(ingots, row->bonus_gold);
                take(row->bonus_item1.id, row->bonus_item1.count);
                row = tables.mission.getVarById(row->next_id);
                if (row && row->style == 0)
                    start[row->id] = counted[server.missionEvent.getVarById(row->id)->event];
            }
        }
    }

    const Tables& tables;
    const ServerTables& server;
    Habits habits;

    Random random{1};
    PlayerData me;
    double exp = 0, petExp[2] = {};
    double realmValue = 0, armExp = 0;
    int arenaStep = 1;
    std::map<int, int> skills;  // the step of each kind
    std::map<int, double> items, earned;
    std::map<std::string, double> counted;
    std::map<int, double> start;          // what had been counted when a task began
    std::vector<const MissionRow*> open;  // the current task of each chain
};

}  // namespace

std::string economyReport(const Tables& tables, const ServerTables& server) {
    std::string report =
        "| day | level | tower floor | boss | realm | last open meridian | weapon | silver earned "
        "(thousands) | "
        "ingots earned | skill scrolls | elixir souls |\n"
        "| --: | --: | --: | --: | :-- | :-- | --: | --: | --: | --: | --: |\n";
    Player player(tables, server);
    for (int day = 1; day <= 21; day++) {
        player.liveDay(day);
        if (day <= 3 || day % 7 == 0 || day == 5 || day == 10) report += player.summary(day);
    }
    return report;
}
