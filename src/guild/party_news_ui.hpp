#pragma once

#include "guild/party_base_ui.hpp"

// Messages of the guild, the newest first.
class PartyMessages : public PartyBaseUI {
protected:
    struct Source {
        int number;  // of the server's list
        CachedList<Message> InboxData::*lines;
    };
    PartyMessages(Session& session, const std::string& layout, const Source& source);

    void onOpened() override;
    void load();

private:
    void showLines();

    const Source source;
    const std::vector<Message>& lines;
    ListView& list = widget<ListView>("ListView");
};

// What has happened, and who asks to join.
class PartyNewsUI : public PartyMessages {
public:
    explicit PartyNewsUI(Session& session);

private:
    void showTab(int number);
    void loadApplications();
    void showApplications();
    void answer(const PartyApplication& application, bool agrees);

    const std::vector<Node*> tabs = widgets("tab", 2);
    ListView& applications = widget<ListView>("apply_list");
    int tab;
};

// Who has cared for the peaches.
class PartyPeachNewsUI : public PartyMessages {
public:
    explicit PartyPeachNewsUI(Session& session);
};
