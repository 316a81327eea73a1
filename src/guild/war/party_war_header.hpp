#pragma once

#include "data/party_war_report.hpp"
#include "shell/base_ui.hpp"

// Above a fight of the guild war: both guilds, who fights for them, and on a cord below him who comes next.
class WarHeader : public BaseUI {
public:
    WarHeader(Session& session, const WarReport& report);

    // Of those who are left the first one fights.
    void show(int side, const std::vector<WarPlayer>& left);
    // The same when somebody is beaten: he drops off the cord, and everybody climbs one place.
    void change(int side, const std::vector<WarPlayer>& left);

private:
    struct Side {
        std::vector<Image*> portraits;  // who fights, and who comes next
        Label &name, &count;
        Image& helper;
        const int all;
    };
    Side findSide(const std::string& place, const std::string& guild, int all);

    std::array<Side, 2> sides;
};
