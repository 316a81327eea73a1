#include "doors/gear.hpp"
#include "home/home_scene.hpp"
#include "shots/shots.hpp"
#include "support/test_server.hpp"

// A little of everything, worn and in the bag. The newest piece has the highest number.
static void collect(Player& player, World& world) {
    player.data.dayTime = world.now();  // no award lies over the panels
    player.data.level = 60;
    player.data.vlv = 3;
    player.data.money = 1286000;
    for (const auto& [stone, count] : {std::pair{10044, 24}, {10045, 6}, {10047, 12}})
        player.give(stone, count);
    const struct {
        int tid, strong, worn;
        const char *ext, *wash;
    } pieces[] = {{10076, 7, 1, "8_320|24_11|2_52", "10_1200|4_205|13_62"},
                  {10074, 5, 1, "4_200|13_65", ""},
                  {10066, 1, 0, "7_150|26_15", ""},
                  {10315, 0, 0, "20_10", ""},
                  {10070, 10, 0, "", ""},
                  {10063, 0, 0, "", ""},
                  {10068, 3, 0, "1_18", ""},
                  {10094, 0, 0, "", ""}};
    for (const auto& piece : pieces) {
        const int id = int(world.store.newId());
        const int pos = (piece.tid == 10315) ? 4 : (piece.tid - 10061) % 3 + 1;
        player.items.put(id, {.id = id,
                              .tid = piece.tid,
                              .use = piece.worn,
                              .pos = pos,
                              .implv = piece.strong,
                              .ext = piece.ext,
                              .wash = piece.wash,
                              .impat = piece.strong * 12,
                              .impmy = piece.strong * 9000});
    }
}

using Pieces = std::vector<const Item*>;

// Opened over his home, with the piece of that kind.
static Shot gearShot(const char* name, std::function<void(Session& session, const Pieces& all)> open,
                     std::vector<const char*> taps = {}) {
    return {name,
            [=](Session& session, Scene&) {
                const auto server = std::make_shared<TestServer>(session.program.clock);
                server->signIn(session, "77", "清霜仙子", GameConst::PLAYER_FEMALE, collect);
                const auto home = make<HomeScene>(session);
                home->setData("server", server);  // it answers as long as the home is there
                engine().director.replaceScene(home);
                engine().frame();
                open(session, session.model.bag.allItemEquipData());
                for (const char* widget : taps) {
                    for (int i = 0; i < 30; ++i) engine().frame();
                    tap(widget);
                }
            },
            1};
}

std::vector<Shot> gearShots() {
    return {
        gearShot("gear_pick",
                 [](Session& session, const Pieces& all) {
                     session.panels.popUIToRoot(Doors::EquipSelectPanel, {.pieces = all, .ticked = {all[1]}});
                 }),
        gearShot("gear_pick_several",
                 [](Session& session, const Pieces& all) {
                     session.panels.popUIToRoot(Doors::EquipSelectPanel,
                                                {.pieces = all, .most = 5, .ticked = {all[5], all[6]}});
                 }),
        gearShot("gear_strong",
                 [](Session& session, const Pieces& all) {
                     session.panels.showMainPanel(Doors::EquipStrongUI, all[2]->id);
                 }),
        gearShot("gear_strong_top",
                 [](Session& session, const Pieces& all) {
                     session.panels.showMainPanel(Doors::EquipStrongUI, all[4]->id);
                 }),
        gearShot("gear_strong_wing",
                 [](Session& session, const Pieces& all) {
                     session.panels.showMainPanel(Doors::EquipStrongUI, all[0]->id);
                 }),
        gearShot("gear_strong_none",
                 [](Session& session, const Pieces&) { session.panels.showMainPanel(Doors::EquipStrongUI); }),
        gearShot("gear_melt",
                 [](Session& session, const Pieces& all) {
                     session.panels.showMainPanel(Doors::EquipGCUI, all[5]->id);
                 },
                 {"btn_add_all"}),
        gearShot("gear_melt_one",
                 [](Session& session, const Pieces& all) {
                     session.panels.showMainPanel(Doors::EquipGCUI, all[5]->id);
                 }),
        gearShot("gear_melt_none",
                 [](Session& session, const Pieces&) { session.panels.showMainPanel(Doors::EquipGCUI); }),
        gearShot("gear_wash",
                 [](Session& session, const Pieces& all) {
                     session.panels.showMainPanel(Doors::EquipWashUI, all[2]->id);
                 }),
        gearShot("gear_wash_wing",
                 [](Session& session, const Pieces& all) {
                     session.panels.showMainPanel(Doors::EquipWashUI, all[0]->id);
                 }),
        gearShot(
            "gear_pick_none",
            [](Session& session, const Pieces&) { session.panels.popUIToRoot(Doors::EquipSelectPanel, {}); }),
    };
}
