#include "net/player_requests.hpp"

#include <nlohmann/json.hpp>

#include "core/record_json.hpp"
#include "data/seal_rules.hpp"
#include "net/cmd/friends.hpp"
#include "net/cmd/player.hpp"
#include "net/cmd/seal.hpp"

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

void visitOtherHome(NetManager& net, Model& model, const Visit& visit,
                    std::function<void(std::shared_ptr<const OtherPlayer> home)> arrived,
                    std::function<void()> failed, const Life& owner) {
    const std::string& self = model.identity.playerId;
    const auto isOwnHome = [&model] { model.events.post(ModelEvent::actionTip, model.getText("Home_1")); };
    if (visit.otherId == self) return isOwnHome();
    const auto fail = [failed = std::move(failed)] {
        if (failed) failed();
    };
    const auto take = [=, &self, arrived = std::move(arrived)](const Reply& reply) {
        auto home = std::make_shared<OtherPlayer>(recordFrom<OtherPlayer>(member(reply.message, "psj")));
        home->partyMemberIndex = visit.partyMemberIndex;
        home->msgId = visit.msgId;
        std::erase_if(home->occupyPlayers, [](const auto& seat) { return seat.second.occupyTime <= 0; });
        for (auto& [site, captive] : home->occupyPlayers)
            captive.releaseTime = getReleaseTime(captive.occupyTime, captive.releaseTime);
        if (home->playerId != self) return arrived(std::move(home));
        isOwnHome();
        fail();
    };
    net.sendMessage(Cmd::PLAYER_OTHER,
                    {{"otherId", visit.otherId}, {"type", visit.type}, {"site", visit.site}},
                    {.succ = take, .failed = [fail](int) { fail(); }}, owner);
}
