#pragma once

#include "guild/party_base_ui.hpp"

// Who has given the guild most, in prestige or in silver.
class PartyDonateRankUI : public PartyBaseUI {
public:
    explicit PartyDonateRankUI(Session& session);

private:
    void onOpened() override;
    void showList();

    const std::vector<Node*> tabs = widgets("tab", 2);
    ListView& list = widget<ListView>("list");
    std::int64_t PartyMember::*rankType = &PartyMember::ext;
    std::vector<PartyMember> ranked;
};
