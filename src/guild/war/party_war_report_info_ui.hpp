#pragma once

#include "data/party_war_records.hpp"
#include "shell/base_dialog.hpp"

// A match of the guild war: who has done most for each guild, and on the back of the window how the three
// formations fared, each to be watched.
class PartyWarReportInfoUI : public BaseDialog {
public:
    PartyWarReportInfoUI(Session& session, const std::string& fightId);

private:
    void showMatch(const WarMatch& match, std::vector<WarMember> members);
    void showBest(ListView& list, std::vector<WarMember> members);
    void showFormation(const WarMatch& match, int number, int won, const std::vector<WarMember>& members);
    void watch(const std::string& fightId, int formation);
    void flip();

    bool canWatch = false, isTurning = false;
};
