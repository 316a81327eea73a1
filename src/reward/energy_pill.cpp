#include "reward/energy_pill.hpp"

#include <nlohmann/json.hpp>

#include "net/cmd/items.hpp"

bool takeEnergyPill(Session& session, std::function<void()> taken, Life owner) {
    const Item* pill = session.model.bag.getItemByItemId(energyPill);
    if (!pill || pill->amt == 0) return false;
    const auto answered = [&session, taken = std::move(taken)](const Reply& reply) {
        if (readInt(reply.message, "result") != 1) return;
        session.tips.show(session.getText("Power_3", readInt(reply.message, "execution")));
        taken();
    };
    session.net.sendMessage(Cmd::USE_ITEM, {{"id", pill->id}, {"amount", 1}, {"type", 0}}, {.succ = answered},
                            std::move(owner));
    return true;
}
