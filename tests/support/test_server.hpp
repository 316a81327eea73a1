#pragma once

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/engine.hpp"
#include "net/cmd/friends.hpp"
#include "net/cmd/items.hpp"
#include "net/cmd/pets.hpp"
#include "net/cmd/player.hpp"
#include "net/cmd/tasks.hpp"
#include "net/number_name.hpp"
#include "server/game_server.hpp"
#include "server/pay_order.hpp"
#include "server/residents.hpp"
#include "shell/session.hpp"
#include "support/scripted_http.hpp"
#include "support/temporary_folder.hpp"

// A game server in this process, on which the sessions of this engine sign in for good:
//
//     TestGame game;
//     TestServer server(game.clock);
//     server.signIn(game.session, "77", "云中客");
//
// Its answers come with the next frame.
class TestServer {
public:
    explicit TestServer(const Clock& clock)
        : server({.world = folder.path / "world.db", .program = PROJECT_FOLDER, .address = "https://here"},
                 clock) {
        server.change([](World& world) { seedWorld(world); });
        http().server = [this](const std::string& address, const std::string& body) {
            while (server.live()) continue;
            if (!address.ends_with("/pay")) return server.answer(body);
            server.change([&](World& world) { settleOrder(world, parseJson(body)); });
            return std::string();
        };
    }
    ~TestServer() { http().server = nullptr; }

    // Through the whole road into the game, up to its first scene. A new account gets a character of that
    // name; `grow` changes it first.
    void signIn(Session& session, const std::string& account, const std::string& name = "云中客",
                int sex = GameConst::PLAYER_MALE, std::function<void(Player&, World&)> grow = {}) {
        Model& model = session.model;
        model.identity.openId = account;
        model.identity.playerId = model.identity.formatPlayerId(account);
        const Json who = {
            {"openId", model.identity.playerId}, {"platform", 0}, {"area", model.identity.serverId}};
        call(session, Cmd::PLAYER_LOGIN, who);
        if (model.playerData.sex == 0)
            call(session, Cmd::PLAYER_CREATE_1,
                 {{"openId", model.identity.playerId},
                  {"name", name},
                  {"sex", sex},
                  {"area", model.identity.serverId}});
        if (grow) {
            change(model.identity.playerId, grow);
            call(session, Cmd::PLAYER_LOGIN, who);
        }
        model.bag.formatItemData(call(session, Cmd::VIEW_ITEMS, {{"id", 0}})["items"]);
        call(session, Cmd::VIEW_MISSIONS);
        call(session, Cmd::FRIEND_GET, {{"page", 1}, {"pageSize", 100}, {"friendType", 1}});
        model.pets.initPets(call(session, Cmd::ROLE_GET, {{"type", 1}})["roleMsg"]);
        model.readCaches();
        session.net.startBeatHeart();
    }

    // What is done to a player or to the world, as if by a command. Clients hear of it with their next reply.
    void change(const std::string& playerId, const std::function<void(Player&, World&)>& act) {
        server.change([&](World& world) { act(world.player(playerId), world); });
    }

    // The answer to a command, at once.
    static Json call(Session& session, Cmd::Number code, const Json& fields = Json::object()) {
        Json answer;
        bool ended = false;
        session.net.sendMessage(code, fields,
                                {.succ =
                                     [&](const Reply& reply) {
                                         answer = reply.message;
                                         ended = true;
                                     },
                                 .unlock = true},
                                session);
        engine().loop.deliver();
        if (!ended) throw std::runtime_error("refused or unanswered: " + numberName(code));
        return answer;
    }

private:
    static ScriptedHttp& http() { return static_cast<ScriptedHttp&>(*engine().http); }

    TemporaryFolder folder;
    GameServer server;
};
