#include <benchmark/benchmark.h>

#include "app/screens.hpp"
#include "doors/talk.hpp"
#include "support/test_game.hpp"

// A chat that has 500 lines, as after a long evening.
static void fillChat(Session& session) {
    Json lines = Json::array();
    for (int i = 1; i <= 500; ++i)
        lines.push_back({{"id", std::to_string(i)},
                         {"fd", std::to_string(i % 9)},
                         {"fn", "云中鹤"},
                         {"ct", i % 3 ? "算我一个/011" : "通天塔三十层，还差两位道友，会治疗的优先"},
                         {"ti", "1700000000000"}});
    session.model.talk.formatTalkPublicData(lines, 1);
}

// From the tap to the first picture. The budget is 50 ms.
static void openLongChat(benchmark::State& state) {
    std::optional<TestGame> game;
    for (auto _ : state) {
        state.PauseTiming();
        game.emplace(allScreens());
        fillChat(game->session);
        game->frames(2);
        state.ResumeTiming();
        game->session.panels.popUIToRoot(Doors::ChatWorld);
        game->frames(1);
        game->engine.draw();
    }
}
BENCHMARK(openLongChat)->Iterations(20)->Unit(benchmark::kMillisecond);

// A frame of scrolling through it, everything but the graphics driver. The budget is 2 ms.
static void scrollLongChat(benchmark::State& state) {
    TestGame game(allScreens());
    game.renderer().shown = true;
    fillChat(game.session);
    BaseUI& chat = *game.session.panels.popUIToRoot(Doors::ChatWorld);
    game.seconds(2);
    auto& list = *chat.find<TableView>("tableView");
    for (auto _ : state) {
        list.setOffset(list.offset() < -40'000 ? 0 : list.offset() - 30);
        game.engine.frame();
        game.engine.draw();
    }
}
BENCHMARK(scrollLongChat)->Iterations(2000)->Unit(benchmark::kMicrosecond);
