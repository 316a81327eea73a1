#pragma once

#include "guild/party_base_ui.hpp"

// One of the guild's three formations: who stands in it, and who lends whom his strength.
class PartyWarMatrixUI : public PartyBaseUI {
public:
    PartyWarMatrixUI(Session& session, int formation);

private:
    void showFormation();
    void showStage();
    void showRow(int index, Node& row);
    void defend(int site);
    void attach(const std::string& playerId);

    int selectedIndex;
    std::vector<PartyMember> members;  // of the formation
    ListView& list = widget<ListView>("ListView");
};
