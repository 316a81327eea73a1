#include <benchmark/benchmark.h>

#include "data/fight/fight_report.hpp"
#include "support/duel.hpp"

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
