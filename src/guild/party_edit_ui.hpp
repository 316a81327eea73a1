#pragma once

#include "guild/party_base_ui.hpp"

// What the guild's leaders tell: a number for a chat elsewhere, the notice for members, a declaration for
// all.
class PartyEditUI : public PartyDialog {
public:
    explicit PartyEditUI(Session& session);
};
