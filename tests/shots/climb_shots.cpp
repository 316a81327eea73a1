#include <nlohmann/json.hpp>

#include "climb/tower.hpp"
#include "home/home_scene.hpp"
#include "shots/shots.hpp"
#include "support/test_server.hpp"

// The map of a tower over the home of a player who has cleared so many of its stages.
static Shot mapShot(const char* name, int tower, int cleared, int level = 98) {
    return {name,
            [=](Session& session, Scene&) {
                const auto server = std::make_shared<TestServer>(session.program.clock);
                server->signIn(
                    session, "77", "清霜仙子", GameConst::PLAYER_FEMALE, [=](Player& player, World&) {
                        player.data.level = level;
                        (tower == Tower::boss ? player.data.stageBoss : player.data.stage) = cleared;
                    });
                const auto home = make<HomeScene>(session);
                home->setData("server", server);  // it answers as long as the home is there
                engine().director.replaceScene(home);
                engine().frame();
                home->showPveScene(tower);
            },
            1};
}

// Comes back from a fight that he has won.
static Shot wonShot(const char* name, int tower, int cleared) {
    return {name, [=](Session& session, Scene& scene) {
                mapShot("", tower, cleared).show(session, scene);
                for (int frame = 0; frame < 60; ++frame) engine().frame();
                engine().director.pushScene(make<GameScene>(session));
                session.model.merge({{"playerJMsg", {{"stage", cleared + 1}, {"stageBoss", cleared + 1}}}});
                session.clouds.show([] { engine().director.popScene(); });
                for (int frame = 0; frame < 50; ++frame) engine().frame();
            }};
}

std::vector<Shot> climbShots() {
    constexpr auto story = Tower::story, boss = Tower::boss;
    return {
        mapShot("map_0", story, 0, 1),    mapShot("map_9", story, 9, 8),     mapShot("map_10", story, 10, 9),
        mapShot("map_48", story, 48),     mapShot("map_top", story, 300),    mapShot("map_low", story, 60, 3),
        mapShot("map_boss", boss, 9),     mapShot("map_boss_top", boss, 30), wonShot("map_won", story, 9),
        wonShot("map_boss_won", boss, 4),
    };
}
