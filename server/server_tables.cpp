#include "server/server_tables.hpp"

#include "config/load_table.hpp"

namespace {

struct RuleRow {
    std::string name;
    double value = 0;
    std::string note;

    static void fields(auto&& field) {
        field("name", &RuleRow::name);
        field("value", &RuleRow::value);
        field("note", &RuleRow::note);
    }
};

}  // namespace

ServerTables::ServerTables(const Files& files, TableFaults& faults) {
    const auto load = [&](const std::string& name, auto& table) {
        loadTable(files, "server/config/" + name + ".tsv", table, faults);
    };
    load("level_yield", levelYield);
    load("new_player", newPlayer);
    load("chest", chest);
    load("mission_event", missionEvent);
    load("resident", resident);
    load("face", face);
    load("disciple", disciple);
    load("party", party);
    load("festival", festival);
    load("gift_code", giftCode);
    load("deed", deed);
    load("talk", talk);

    Table<RuleRow, &RuleRow::name> rule;
    load("rule", rule);
    Rules::fields([&](std::string_view name, double Rules::*field) {
        if (const RuleRow* row = rule.getVarById(name)) {
            rules.*field = row->value;
        } else {
            faults.push_back({"server/config/rule.tsv", 0, "name", std::string(name), "the rule is missing"});
        }
    });
}
