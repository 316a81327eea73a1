#include <benchmark/benchmark.h>

#include "app/screens.hpp"
#include "config/config_item.hpp"
#include "doors/bag.hpp"
#include "support/test_game.hpp"
#include "support/test_server.hpp"

// From the tap to the picture of a page with 500 pieces of equipment. The budget is 50 ms.
static void openBag(benchmark::State& state) {
    TestGame game(allScreens());
    game.renderer().shown = true;
    TestServer server(game.clock);
    server.signIn(game.session, "77", "云中客", GameConst::PLAYER_MALE, [](Player& player, World& world) {
        const std::vector<const ItemRow*>& items = world.tables.item.all();
        const auto isPiece = [](const ItemRow* item) { return item->type == ItemType::Equip; };
        player.give((*std::find_if(items.begin(), items.end(), isPiece))->id, 500);
    });
    game.session.panels.showMainPanel(Doors::BagPanel);
    game.seconds(2);
    for (auto _ : state) {
        game.tap("tab2");
        game.engine.draw();
    }
}
BENCHMARK(openBag)->Iterations(1)->Unit(benchmark::kMillisecond);
