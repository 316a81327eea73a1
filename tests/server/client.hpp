#pragma once

#include <chrono>
#include <memory>

#include "net/cmd/player.hpp"
#include "net/error_code.hpp"
#include "net/gate_way_manager.hpp"
#include "net/net_manager.hpp"
#include "support/device.hpp"
#include "support/recorded_screen.hpp"

// A player with the real road to a server, whatever carries it.
class Client {
public:
    // `base` is where the server's services lie.
    template <class Transport>
    Client(const std::string& base, const std::string& account, Transport makeTransport)
        : http(makeTransport(loop)), urls(base, model->identity.serverId) {
        model->identity.openId = account;
        model->identity.playerId = model->identity.formatPlayerId(account);
    }

    // Asks the gateway and signs in; creates the character if there is none.
    void signIn(const std::string& name = "", int sex = GameConst::PLAYER_MALE) {
        GateWayManager gateWay({}, urls, native, *model, screen);
        gateWay.setGateWayIp("");
        bool found = false;
        gateWay.getGateWay(model->identity.playerId, [&](bool failed) { found = !failed; });
        wait([&] { return found; });
        call(Cmd::PLAYER_LOGIN, {{"openId", model->identity.playerId}, {"area", model->identity.serverId}});
        if (model->playerData.sex == 0 && !name.empty())
            call(Cmd::PLAYER_CREATE_1, {{"openId", model->identity.playerId},
                                        {"name", name},
                                        {"sex", sex},
                                        {"area", model->identity.serverId}});
    }

    // The answer to a command; null when it was refused or got lost.
    Json call(Cmd::Number code, const Json& fields = Json()) {
        bool ended = false;
        Json answer;
        errorCode = 0;
        net.sendMessage(code, fields,
                        {.succ =
                             [&](const Reply& reply) {
                                 answer = reply.message;
                                 ended = true;
                             },
                         .failed =
                             [&](int code) {
                                 errorCode = code;
                                 ended = true;
                             }},
                        net);
        wait([&] { return ended; });
        return answer;
    }

    template <class Done>
    void wait(Done done) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!done() && std::chrono::steady_clock::now() < end) {
            loop.deliver();
            loop.frame();
        }
        EXPECT_TRUE(done());
    }

    PlayerData& data() { return model->playerData; }

    Device device;
    Loop loop;
    std::unique_ptr<Model> model =
        std::make_unique<Model>(gameTables(), device.files, device.keys, device.keys, device.clock);
    std::unique_ptr<Http> http;
    NetHttpManager native{*http};
    RecordedScreen screen;
    UrlConfig urls;
    NetManager net{*model, native, loop, device.clock, screen};
    int errorCode = 0;
};
