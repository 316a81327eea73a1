#pragma once

#include "guild/party_base_ui.hpp"

// What the guild's next level takes and brings.
class PartyUpgradeUI : public PartyDialog {
public:
    explicit PartyUpgradeUI(Session& session);

private:
    void rise();
};
