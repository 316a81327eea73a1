#include <benchmark/benchmark.h>

#include <chrono>

#include "climb/pve_map_scene.hpp"
#include "support/test_game.hpp"

// A frame of the tower's map while a finger throws it from the top to the foot: everything but the graphics
// driver. The budget is 1 ms and 40 calls, and 10 ms for the worst one, which reads pictures.
static void mapFrame(benchmark::State& state) {
    using Milliseconds = std::chrono::duration<double, std::milli>;
    TestGame game;
    game.renderer().shown = true;
    game.session.model.playerData.stage = 299;
    game.scene().add(make<PveMapScene>(game.session, Tower::story));
    game.seconds(1);
    int frame = 0;
    Milliseconds worst{};
    for (auto _ : state) {
        constexpr int framesOfAThrow = 30, held = 4;
        const int now = frame++ % framesOfAThrow;
        const Vec2 finger{560, 200 + 170 * float(now)};
        if (now == 0) game.engine.input.touch(Touch::began, finger);
        if (now > 0 && now < held) game.engine.input.touch(Touch::moved, finger);
        if (now == held) game.engine.input.touch(Touch::ended, finger);
        const auto begin = std::chrono::steady_clock::now();
        game.engine.frame();
        game.engine.draw();
        worst = std::max(worst, Milliseconds(std::chrono::steady_clock::now() - begin));
    }
    state.counters["worst ms"] = worst.count();
    state.counters["calls"] = double(game.picture().batches.size());
}
BENCHMARK(mapFrame)->Iterations(2000)->Unit(benchmark::kMicrosecond);
