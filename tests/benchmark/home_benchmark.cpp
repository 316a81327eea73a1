#include <benchmark/benchmark.h>

#include "home/home_scene.hpp"
#include "support/test_game.hpp"
#include "support/test_server.hpp"

// A frame of the home with everything in it that moves: everything but the graphics driver. The budget is
// 0.5 ms and 40 calls.
static void homeFrame(benchmark::State& state) {
    TestGame game;
    game.renderer().shown = true;
    TestServer server(game.clock);
    server.signIn(game.session, "77", "云中客", GameConst::PLAYER_MALE, [](Player& player, World& world) {
        PlayerData& data = player.data;
        data.level = 30;
        data.box = data.ch = 1;
        data.pp = 4;
        data.aid = 10015;
        data.power = 100000;
        data.st = data.exeTime = world.now();
        data.exeType = 2;
        data.exeSuckId = 1;
    });
    game.engine.director.replaceScene(make<HomeScene>(game.session));
    game.seconds(11);
    for (auto _ : state) {
        game.clock.advance(Loop::frameTime);
        game.engine.frame();
        game.engine.draw();
    }
    state.counters["calls"] = double(game.picture().batches.size());
    state.counters["quads"] = double(game.picture().quads.size());
}
BENCHMARK(homeFrame)->Iterations(2000)->Unit(benchmark::kMicrosecond);
