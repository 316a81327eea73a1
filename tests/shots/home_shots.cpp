#include "home/home_scene.hpp"
#include "shots/shots.hpp"
#include "support/test_server.hpp"

// The home of a player whom `grow` has changed. The scene is replaced by the real one.
static Shot homeShot(const char* name, int sex, std::function<void(Player&, World&)> grow,
                     std::function<void(Session&)> then = {}) {
    return {name,
            [=](Session& session, Scene&) {
                const auto server = std::make_shared<TestServer>(session.program.clock);
                server->signIn(session, "77", "清霜仙子", sex, grow);
                const auto home = make<HomeScene>(session);
                home->setData("server", server);  // it answers as long as the home is there
                engine().director.replaceScene(home);
                if (then) then(session);
            },
            11};  // the first line of the chat has come
}

static void wait(Player& player, World& world) {
    PlayerData& data = player.data;
    data.level = 30;
    data.exp = 1900000;
    data.vlv = 3;
    data.money = 128600;
    data.gold = 36520;
    data.tongId = 7;
    data.tongName = "青云门";
    data.tongPostion = 5;
    data.box = 3;
    data.pp = 4;
    data.ch = 1;
    data.itm = 10021;
    data.amt = 1;
    data.iti = world.now();
    data.aid = 10015;
    data.aa = 3;
    data.st = world.now() - 100;
}

static void practise(Player& player, World& world) {
    PlayerData& data = player.data;
    data.level = 22;
    data.exeType = 2;
    data.exeSuckId = 1;
    data.exeTime = world.now() - 7200;
    data.exeAimName = "云中鹤";
    data.exeAimSex = GameConst::PLAYER_MALE;
    data.exeDress = 10003;
    data.aid = 10015;
    data.aa = 3;
    data.power = 100000;
    data.st = world.now();
}

std::vector<Shot> homeShots() {
    return {
        homeShot("home_new", GameConst::PLAYER_FEMALE, {}),
        homeShot("home_waiting", GameConst::PLAYER_FEMALE, wait),
        homeShot("home_practice", GameConst::PLAYER_FEMALE, practise),
    };
}
