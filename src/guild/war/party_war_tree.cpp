#include "guild/war/party_war_tree.hpp"

#include <fmt/format.h>

#include "doors/guild.hpp"
#include "engine/ui/label.hpp"
#include "guild/war/party_war_manager.hpp"
#include "guild/war/party_war_match.hpp"

constexpr int columns = 3;

WarBranch getBranch(const std::vector<WarGuild>& guilds, int page) {
    WarBranch branch{};
    for (const WarGuild& guild : guilds)
        if (const int place = guild.id - 1 - page * int(branch.size());
            0 <= place && place < int(branch.size()))
            branch[size_t(place)] = &guild;
    return branch;
}

WarBranch getLastEight(const std::vector<WarGuild>& guilds) {
    constexpr int lastSixteen = 16, roundsBefore = 2;
    WarBranch branch{};
    for (const WarGuild& guild : guilds)
        if (guild.rank < lastSixteen) branch[size_t(warGroup(guild.id, roundsBefore) - 1)] = &guild;
    return branch;
}

static void showHead(Session& session, Node& head, const WarGuild* guild, bool isIn) {
    const Effect effect = isIn ? Effect{} : grey;
    head.find("icon")->setEffect(effect);
    head.find("grid")->setEffect(effect);
    const bool isOwn = guild && guild->tongId == session.model.playerData.tongId;
    head.find("chosen")->setVisible(isOwn && isIn);
    Label& name = *head.find<Label>("txt_name");
    name.setText(guild ? guild->name : session.getText("party_war_nobody"));
    name.setTextColor(!isIn ? Color{184, 196, 200} : isOwn ? Color{255, 224, 138} : white);
    if (guild) showGuildPortrait(session, *head.find("icon"), *guild);
}

void showWarTree(Session& session, Node& tree, const WarBranch& guilds, int firstIndex) {
    const int fought = getTimeStepIndex(PartyWarManager::getWarStatus(session).phase);
    const auto part = [&tree](const char* name, int column, int number) {
        return tree.find(fmt::format("{}_{}_{}", name, column, number));
    };
    for (int column = 1; column <= columns; ++column)
        for (int number = 1; number <= 16 >> column; ++number) {
            part("line", column, number)->setVisible(firstIndex + column - 1 < fought);
            if (Node* look = part("btn_look", column, number)) look->setVisible(false);
        }

    std::map<Node*, std::vector<int>> rivals;  // who has met, by the button that tells of it
    for (int place = 0; place < int(guilds.size()); ++place) {
        const WarGuild* guild = guilds[size_t(place)];
        const int reached = guild ? (guild->rank ? converRoundToIndex(guild->rank) : fought) : 0;
        showHead(session, *tree.find(fmt::format("layer_head_{}", place + 1)), guild,
                 guild && reached >= fought);
        for (int column = 1; guild && column <= columns; ++column) {
            const int index = firstIndex + column - 1;
            if (index < reached) part("line", column, (place >> (column - 1)) + 1)->setVisible(false);
            if (index > reached || index >= fought) continue;
            Node* look = part("btn_look", column, (place >> column) + 1);
            std::vector<int>& met = rivals[look];
            met.push_back(guild->tongId);
            if (met.size() < 2) continue;
            look->setVisible(true);
            const std::string match =
                warMatchId(met[0], met[1], index + 1, session.model.party.war.timeId).text();
            look->onClick(
                [&session, match] { session.panels.popUIToRoot(Doors::PartyWarReportInfoUI, match); });
        }
    }
}
