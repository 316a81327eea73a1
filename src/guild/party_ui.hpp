#pragma once

#include "guild/party_base_ui.hpp"

class PartyList;

// The guild's hall: its facts, its members, and the list of all guilds.
class PartyUI : public PartyBaseUI {
public:
    explicit PartyUI(Session& session);

private:
    enum Tab { facts = 1, members, guilds };

    void showTab(int number);
    void showFacts();

    void showMembers();
    void showMember(int index, Node& row);
    void onMember();

    const std::vector<Node*> tabs = widgets("tab", 3);
    ListView& list = widget<ListView>("list_view");
    PartyList& partyList;
    int tab = facts;
};
