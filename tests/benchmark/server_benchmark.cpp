#include <benchmark/benchmark.h>

#include "core/files.hpp"
#include "net/cmd/chat.hpp"
#include "net/cmd/items.hpp"
#include "net/cmd/player.hpp"
#include "net/cmd/practice.hpp"
#include "server/game_server.hpp"
#include "server/residents.hpp"
#include "support/device.hpp"
#include "support/temporary_folder.hpp"

// Goal: 2,000 ordinary commands a second on one core, with 1,000 players in the file.
static void ordinaryCommands(benchmark::State& state) {
    const TemporaryFolder folder;
    SetClock clock{double(Device::noon)};
    GameServer server({.world = folder.path / "world.db", .program = PROJECT_FOLDER}, clock);
    std::vector<std::pair<std::string, std::string>> players;  // id and session key
    int number = 0;
    const auto send = [&](const std::pair<std::string, std::string>& player, int code, const Json& message) {
        return parseJson(server.answer(writeJson({{"code", code},
                                                  {"playerId", player.first},
                                                  {"sessionKey", player.second},
                                                  {"eId", ++number},
                                                  {"message", writeJson(message)}})));
    };
    server.change([](World& world) { seedWorld(world); });
    for (int i = 0; i < 1000; ++i) {
        const std::string id = std::to_string(10000000 + i);
        const Json reply = send({id, ""}, Cmd::PLAYER_LOGIN, {{"openId", id}});
        players.emplace_back(id, reply["sessionKey"]);
        send(players.back(), Cmd::PLAYER_CREATE_1,
             {{"openId", id}, {"name", "客" + std::to_string(i)}, {"sex", 1 + i % 2}});
    }

    size_t next = 0;
    int refused = 0;
    const std::pair<int, Json> commands[] = {
        {Cmd::EXERCISE_START, {{"type", 1}}},
        {Cmd::HEART_BEAT, {{"time1", 0}, {"longit", "120"}, {"lat", "30"}}},
        {Cmd::PLAYER_OTHER, {{"otherId", "npc3"}, {"site", 0}}},
        {Cmd::EXERCISE_END, Json()},
        {Cmd::VIEW_ITEMS, {{"id", 0}}},
        {Cmd::SEND_PUB_MEG, {{"content", "你好"}, {"time", 100000}}}};
    for (auto _ : state) {
        clock.advance(0.01);
        const auto& player = players[next / std::size(commands) % players.size()];
        const auto& [code, message] = commands[next++ % std::size(commands)];
        refused += send(player, code, message)["errorCode"] != 0;
    }
    state.SetItemsProcessed(state.iterations());
    state.counters["refused"] = refused;
}
BENCHMARK(ordinaryCommands)->Unit(benchmark::kMicrosecond);

// A new world, from nothing to the first answer.
static void openNewWorld(benchmark::State& state) {
    for (auto _ : state) {
        const TemporaryFolder folder;
        GameServer server({.world = folder.path / "world.db", .program = PROJECT_FOLDER});
        server.change([](World& world) { seedWorld(world); });
    }
}
BENCHMARK(openNewWorld)->Unit(benchmark::kMillisecond);
