// Ways to more energy.

#include "server/commands.hpp"

void energyCommands(Commands& commands) {
    // Fills it up, an ingot for each missing point.
    commands.on(Cmd::BUY_EXE, [](Player& self, World&) {
        const int missing = self.maxEnergy() - self.energy();
        self.payGold(missing);
        self.giveEnergy(missing);
        return Json{{"gold", missing}, {"addExe", missing}};
    });
}
