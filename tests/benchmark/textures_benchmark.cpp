#include <benchmark/benchmark.h>

#include "app/screens.hpp"
#include "core/random.hpp"
#include "fight/fight_scene.hpp"
#include "home/home_scene.hpp"
#include "server/by_hand.hpp"
#include "support/duel.hpp"
#include "support/home_screens.hpp"
#include "support/test_game.hpp"
#include "support/test_server.hpp"

// An evening: ten rounds of six screens and a fight, in a usual window and in one that fills a 4K screen. The
// budgets for all textures are 130 and 300 MB. The time is that of the first two pictures of a screen.
static void textures(benchmark::State& state) {
    TestGame game{allScreens()};
    game.renderer().shown = true;
    game.engine.resize(int(state.range(0)), int(state.range(0)) * 3 / 2);
    TestServer server(game.clock);
    server.signIn(game.session, "77", "云中客", GameConst::PLAYER_MALE, [](Player& player, World& world) {
        for (const char* words : {"level 62", "vip 6", "stage 60", "stageBoss 6", "realm 5"})
            changeByHand(player, world, words);
    });
    size_t most = 0;
    const auto show = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            game.engine.frame();
            game.engine.draw();
            most = std::max(most, game.engine.pictures.atlas.bytes());
        }
    };
    const Duel duel;
    Random random(1);
    constexpr int fight = 7;
    for (int step = 1; auto _ : state) {
        state.PauseTiming();
        game.engine.director.replaceScene(make<HomeScene>(game.session));
        show(60);
        state.ResumeTiming();
        if (step++ % fight == 0)
            game.engine.director.replaceScene(
                make<FightScene>(game.session, BattleType::challenge,
                                 FightInfo{.enemy = std::make_shared<PlayerData>(duel.enemy)}));
        else
            game.session.panels.openByHand(
                homeScreens[size_t(random.between(0, int(std::size(homeScreens)) - 1))]);
        show(2);
        state.PauseTiming();
        show(120);
        state.ResumeTiming();
    }
    state.counters["MB"] = double(most >> 20);
}
BENCHMARK(textures)->Arg(640)->Arg(1280)->Iterations(70)->Unit(benchmark::kMillisecond);
