#include <benchmark/benchmark.h>

#include "core/files.hpp"
#include "server/game_server.hpp"
#include "server/party_life.hpp"
#include "server/residents.hpp"
#include "support/device.hpp"
#include "support/temporary_folder.hpp"

// A week in a world of 1,000 accounts. Goal: nobody ever waits for longer than 50 ms, neither for a command
// nor for what the world does by itself.
static void aWeekOfNights(benchmark::State& state) {
    const TemporaryFolder folder;
    SetClock clock{double(Device::noon)};
    GameServer server({.world = folder.path / "world.db", .program = PROJECT_FOLDER}, clock);
    server.change([](World& world) {
        seedWorld(world);
        foundResidentParties(world);
    });
    std::string id, key;
    int number = 0;
    const auto send = [&](int code, const Json& message) {
        return parseJson(server.answer(writeJson({{"code", code},
                                                  {"playerId", id},
                                                  {"sessionKey", key},
                                                  {"eId", ++number},
                                                  {"message", writeJson(message)}})));
    };
    for (int i = 0; i < 1000; ++i) {
        id = std::to_string(10000000 + i);
        key = send(Cmd::PLAYER_LOGIN, {{"openId", id}})["sessionKey"];
        send(Cmd::PLAYER_CREATE_1, {{"openId", id}, {"name", "客" + std::to_string(i)}, {"sex", 1 + i % 2}});
    }

    double longestStep = 0, longestCommand = 0;
    const auto measure = [](double& longest, const auto& act) {
        const SystemClock now;
        const double begin = now.now();
        act();
        longest = std::max(longest, (now.now() - begin) * 1000);
    };
    for (auto _ : state)
        for (int quarter = 0; quarter < 7 * 24 * 4; ++quarter) {
            clock.advance(900);
            for (bool goesOn = true; goesOn;) measure(longestStep, [&] { goesOn = server.live(); });
            measure(longestCommand, [&] { send(Cmd::HEART_BEAT, {{"time1", 0}}); });
        }
    state.counters["longest step, ms"] = longestStep;
    state.counters["longest command, ms"] = longestCommand;
}
BENCHMARK(aWeekOfNights)->Unit(benchmark::kMillisecond)->Iterations(1);
