#include "economy.hpp"

#include <fmt/format.h>

#include <cmath>
#include <map>
#include <numeric>
#include <set>

#include "config/config_activity.hpp"
#include "config/config_equipment.hpp"
#include "config/config_idle.hpp"
#include "config/config_item.hpp"
#include "config/config_progress.hpp"
#include "config/config_stage.hpp"
#include "data/task_data.hpp"

namespace {

constexpr int levelCap = 90;
constexpr int silver = 1, ingots = 2;
constexpr int energyPill = 10033, breakthroughPill = 10023;
constexpr int dailyTask = 2, guildTask = 6;

// What the player does. A floor or boss counts as beaten from its own level on, which is about where the
// fights turn in the player's favour.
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
            gain(yieldOf(level).practiceExp * hours / 4);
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
                           level, floor, boss, name(tables.realm.getVarById(realm)),
                           name(tables.pulse.getVarById(pulse)), armLevel, earned.at(silver) / 1000,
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
        for (; level < levelCap && exp >= tables.playerLevel.getVarByIndex(level)->exp; level++)
            exp -= tables.playerLevel.getVarByIndex(level)->exp;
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

    void fight(int energy) {
        for (int bosses = habits.bossesOfVisit; bosses > 0 && energy >= 5; bosses--) {
            const AreaBossRow* next = tables.areaBoss.getVarByIndex(boss + 1);
            if (next && level >= next->level) boss++;
            if (boss == 0) break;
            const AreaBossRow& row = *tables.areaBoss.getVarByIndex(boss);
            energy -= 5;
            counted["bossWin"]++;
            gain(row.exp * row.level * server.rules.bossExpPerLevel);
            take(silver, row.money * std::sqrt(row.level) * server.rules.bossMoneyPerRoot);
            const DropRow& drops = *tables.drop.getVarById(row.level);
            drop(drops.drop2, drops.dropValue2, tables.drop.getVarById(9999)->drop2);
        }
        for (; energy > 0; energy--) {
            const AreaRow* next = tables.area.getVarByIndex(floor + 1);
            // The first floors are weaker than their level says.
            if (next && (level >= next->level || next->value2 < 60)) floor++;
            const AreaRow& row = *tables.area.getVarByIndex(floor);
            counted["stageWin"]++;
            gain(yieldOf(row.level).stageExp);
            take(silver, yieldOf(row.level).stageMoney);
            const DropRow& drops = *tables.drop.getVarById(row.level);
            drop(drops.drop1, drops.dropValue1, tables.drop.getVarById(8888)->drop1);
        }
    }

    // Keeps the furnace at the pill that opens the next meridian, or at what that pill is made of.
    void refine() {
        double work = habits.furnaceHours * 3600 * habits.furnaceSpeed;
        const PulseRow* next = tables.pulse.getVarById(pulse + 1);
        while (next) {
            const AlchemyRow* recipe = tables.alchemy.getVarByItemId(next->item);
            const auto missing = [&](const AlchemyRow& row) -> const ItemCount* {
                for (const ItemCount& part : row.material)
                    if (items[part.id] < part.count) return &part;
                return nullptr;
            };
            for (const ItemCount* part; recipe && (part = missing(*recipe));)
                recipe = tables.alchemy.getVarByItemId(part->id);
            if (!recipe || level < recipe->need_level || work < recipe->need_time ||
                !pay(silver, recipe->need_money)) {
                return;
            }
            work -= recipe->need_time;
            counted["alchemy"]++;
            for (const ItemCount& part : recipe->material) pay(part.id, part.count);
            take(recipe->item_id, (recipe->min_num + recipe->max_num) / 2.0);
            if (recipe->item_id != next->item) continue;
            const double fed = std::min(std::floor(items[next->item]), next->value - pulseValue);
            pay(next->item, fed);
            pulseValue += fed;
            if (pulseValue < next->value) continue;
            pulseValue = 0;
            next = tables.pulse.getVarById(++pulse + 1);
        }
    }

    void winArena() {
        const double wins = habits.events["arenaWin"];
        const auto reward = [&](const JjcRow& row) {
            take(silver, std::floor(row.money * std::sqrt(level) * 5));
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
        if (level < 10) return;
        double odds = 0;
        for (const CoalRow* row : tables.coal.all()) odds += row->prob;
        for (const CoalRow* row : tables.coal.all())
            take(row->item_id, habits.minesOfDay * row->amount * row->prob / odds);
    }

    void finishDailyTasks() {
        for (const MissionRow* row : tables.mission.all()) {
            if (row->type != dailyTask) continue;
            gain(getTaskExp(*row, level));
            take(row->bonus_item1.id, row->bonus_item1.count);
        }
    }

    // Skills, the realm and the weapon, as far as things and silver reach.
    void spend() {
        for (int type = 1; type <= 3; type++) {
            const SkillRow* next = tables.skill.getVarByLevelAndType(skills[type] + 1, type);
            if (next && level >= next->study && items[silver] >= next->money &&
                pay(next->item, next->count)) {
                pay(silver, next->money);
                skills[type]++;
            }
        }
        const RealmRow* next = tables.realm.getVarById(realm + 1);
        while (next && level >= next->level && pulse >= next->pulse && pay(breakthroughPill, 1)) {
            realmValue += (next->minSkill + next->maxSkill) / 2.0;
            if (realmValue < 100) continue;
            realmValue = 0;
            next = tables.realm.getVarById(++realm + 1);
        }
        for (const auto& [spirit, value] :
             {std::pair(10024, &ArmRow::white), {10025, &ArmRow::blue}, {10026, &ArmRow::violet}}) {
            const ArmRow* arm = tables.arm.getVarByLevel(armLevel);
            while (items[spirit] >= 1 && tables.arm.getVarByLevel(armLevel + 1) && pay(silver, arm->money)) {
                pay(spirit, 1);
                armExp += arm->*value;
                if (armExp < arm->exp) continue;
                armExp -= arm->exp;
                arm = tables.arm.getVarByLevel(++armLevel);
            }
        }
    }

    bool isDone(const MissionRow& row) {
        if (level < row.condition_level) return false;
        switch (row.style) {
        case 0: return counted[server.missionEvent.getVarById(row.id)->event] - start[row.id] >= row.amount;
        case 1: return skills[tables.skill.getVarById(row.amount)->type] > 0;
        case 2: return floor >= row.amount;
        case 3: return level >= row.amount;
        case 4: return pulse >= row.amount;
        case 5: return realm >= row.amount;
        case 6: return armLevel >= row.amount;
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

    int level = 1;
    double exp = 0;
    int floor = 0, boss = 0;
    int pulse = 0, realm = 0;
    double pulseValue = 0, realmValue = 0;
    int armLevel = 1;
    double armExp = 0;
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
