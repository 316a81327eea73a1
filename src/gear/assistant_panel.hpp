#pragma once

#include "data/person.hpp"
#include "shell/base_dialog.hpp"

// Who has stoked the fire of the forge, and when.
struct ForgeHelper {
    Person person;
    Seconds time = 0;
};
std::vector<ForgeHelper> readForgeHelpers(const Json& message);

// Lights as many of the flames 1 to 5 of a screen as friends have helped.
void showFlames(Node& within, int helpers);

class AssistantPanel : public BaseDialog {
public:
    AssistantPanel(Session& session, const std::vector<ForgeHelper>& helpers);
};
