#include "net/player_requests.hpp"

#include <nlohmann/json.hpp>

#include "data/seal_rules.hpp"

void playerInfoReq(NetManager& net, const std::string& playerId) {
    net.sendMessage(Cmd::FRIEND_FIND_MORE, {{"otherId", playerId}});
}

void sealEndReq(NetManager& net, Model& model, const Captive& captive,
                std::function<void(const Reply& reply)> done, Life owner) {
    const auto answer = [&model, done = std::move(done)](const Reply& reply) {
        if (readInt(reply.message, "ret") == 1)
            model.events.post(ModelEvent::actionTip,
                              model.getText("Award_exp_money", readInt(reply.message, "exp"),
                                            readInt(reply.message, "money")));
        if (done) done(reply);
    };
    const auto send = [=, &net, otherId = captive.playerId] {
        if (!owner.ended()) net.sendMessage(Cmd::OCCUPY_END, {{"otherId", otherId}}, {.succ = answer}, owner);
    };
    if (getReleaseTime(captive.occupyTime, captive.releaseTime) > model.now())
        model.events.post(ModelEvent::question, model.getText("occupy_prerelease", captive.name), send);
    else
        send();
}
