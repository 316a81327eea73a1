#include "reward/share_manager.hpp"

#include <nlohmann/json.hpp>

#include "net/cmd/rewards.hpp"
#include "reward/tip_share.hpp"

// Once in a player's life.
static void claimReward(Session& session) {
    if (session.model.playerData.share == 1) return;
    const auto claimed = [&session](const Reply& reply) {
        session.model.playerData.share = 1;
        const int money = readInt(reply.message, "money"), gold = readInt(reply.message, "gold");
        if (money > 0)
            session.panels.popUIToRoot<TipShare>(Reward{Reward::money, money});
        else if (gold > 0)
            session.panels.popUIToRoot<TipShare>(Reward{Reward::gold, gold});
    };
    session.net.sendMessage(Cmd::SHARE_REWARD, {.succ = claimed}, session);
}

void ShareManager::share(Session& session, Channel channel, const std::string& title, const std::string& text,
                         const std::string& link) {
    const auto onShared = [&session, title](int result) {
        if (result != 1) return;
        // Where there are no such apps, the player pastes the words himself.
        if (engine().bridge->getClipText().starts_with(title)) session.tips.show(session.getText("Share_8"));
        session.model.events.post(share_succ);
        claimReward(session);
    };
    engine().bridge->mobShare(channel, title, text, "", link, onShared, session);
}
