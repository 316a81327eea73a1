#include "doors/fight.hpp"
#include "guide/guide_dialog.hpp"
#include "guide/guide_scene.hpp"
#include "guide/guide_steps.hpp"
#include "home/home_scene.hpp"
#include "shots/shots.hpp"
#include "support/newcomer.hpp"
#include "support/test_server.hpp"

namespace {

// A new player comes to this scene, at this step of the guide. The server answers as long as it is there.
template <class First>
void begin(Session& session, int sex, int step) {
    const auto server = std::make_shared<TestServer>(session.program.clock);
    server->signIn(session, "77", "清霜仙子", sex,
                   [step](Player& player, World& world) { Newcomer::grow(player, world, step); });
    engine().keys.setInteger("guideStep", 0);
    session.guide.initGuideData();
    session.model.checkGuide();
    const auto scene = make<First>(session);
    scene->setData("server", server);
    engine().director.replaceScene(scene);
}

// A page of the film, from its beginning.
Shot page(const char* name, int page, int sex = GameConst::PLAYER_FEMALE) {
    return {name, [=](Session& session, Scene&) { begin<GuideScene>(session, sex, page); }, 0};
}

// Where the guide points in this step, after all taps from the beginning of its chapter.
Shot pointing(const GuideStep& step) {
    return {"guide_" + std::to_string(step.number),
            [step](Session& session, Scene&) {
                constexpr int chapter = 10, firstHomeStep = 6;
                begin<HomeScene>(session, GameConst::PLAYER_FEMALE,
                                 step.number / chapter - 1 + firstHomeStep);
                for (int frame = 0; session.guide.curStep() != step.next && frame < 12000; ++frame) {
                    if (frame % 40 == 0) Newcomer::tapWhereTold();
                    engine().frame();
                }
            },
            0.7};
}

Shot home(const char* name, int step) {
    return {name,
            [=](Session& session, Scene&) { begin<HomeScene>(session, GameConst::PLAYER_FEMALE, step); }, 4};
}

}  // namespace

std::vector<Shot> guideShots() {
    std::vector<Shot> shots{
        page("cartoon_1", 0),
        page("cartoon_2", 1),
        page("cartoon_3", 2),
        page("cartoon_4", 4),
        page("cartoon_5", 5),
        page("cartoon_1_man", 0, GameConst::PLAYER_MALE),
        page("cartoon_2_man", 1, GameConst::PLAYER_MALE),
        page("cartoon_3_man", 2, GameConst::PLAYER_MALE),
        page("cartoon_4_man", 4, GameConst::PLAYER_MALE),
        page("cartoon_5_man", 5, GameConst::PLAYER_MALE),
        {"guide_fight",
         [](Session& session, Scene&) {
             begin<GuideScene>(session, GameConst::PLAYER_FEMALE, 2);
             Fights::startGuide(session);
         },
         0},
        home("guide_talk", 6),
        home("guide_talk_dress", 8),
        {"guide_last", [](Session& session, Scene& scene) { scene.add(make<GuideLastDialog>(session)); },
         14}};
    for (const GuideStep& step : guideSteps)
        if (!step.target.empty()) shots.push_back(pointing(step));
    return shots;
}
