#include <benchmark/benchmark.h>

#include "data/fight/fight_report.hpp"
#include "fight/fight_scene.hpp"
#include "support/duel.hpp"
#include "support/test_game.hpp"

// Goal: less than 1 ms from the first blow to the last.
static void skipFight(benchmark::State& state) {
    const Duel duel;
    Random random(1);
    for (auto _ : state) duel.fight(random).doSkip();
}
BENCHMARK(skipFight)->Unit(benchmark::kMicrosecond);

// The same on the server, with its report.
static void reportFight(benchmark::State& state) {
    const Duel duel;
    Random random(1);
    for (auto _ : state) {
        FightRules fight = duel.fight(random);
        benchmark::DoNotOptimize(writeJson(writeFightReport(fight)));
    }
}
BENCHMARK(reportFight)->Unit(benchmark::kMicrosecond);

static void enterFight(TestGame& game) {
    const Duel duel;
    game.session.model.playerData = duel.own;
    game.engine.director.pushScene(make<FightScene>(
        game.session, BattleType::challenge, FightInfo{.enemy = std::make_shared<PlayerData>(duel.enemy)}));
}

// A frame of a fight with six fighters and all effects: everything but the graphics driver. The budget is 1
// ms and 40 calls.
static void fightFrame(benchmark::State& state) {
    TestGame game;
    game.renderer().shown = true;
    enterFight(game);
    size_t calls = 0, quads = 0, drawn = 0;
    for (auto _ : state) {
        game.engine.frame();
        drawn += game.engine.draw();
        calls = std::max(calls, game.renderer().last->batches.size());
        quads = std::max(quads, game.renderer().last->quads.size());
    }
    state.counters["calls"] = double(calls);
    state.counters["quads"] = double(quads);
    state.counters["drawn"] = double(drawn);
}
BENCHMARK(fightFrame)->Iterations(1800)->Unit(benchmark::kMicrosecond);

// From the covered screen to the first picture. The budget is 300 ms.
static void openFight(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        TestGame game;
        game.renderer().shown = true;
        state.ResumeTiming();
        enterFight(game);
        game.engine.frame();
        game.engine.draw();
    }
}
BENCHMARK(openFight)->Iterations(5)->Unit(benchmark::kMillisecond);
