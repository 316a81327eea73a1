#include <benchmark/benchmark.h>

#include "engine/armature/armature.hpp"
#include "engine/gfx/joiner.hpp"
#include "engine/ui/bar.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/label.hpp"
#include "support/test_engine.hpp"

using namespace actions;

namespace {

// The game's own work for a frame: everything but the graphics driver.
class Frame : public benchmark::Fixture {
protected:
    Frame() { Iterations(2000); }
    void SetUp(benchmark::State&) override {
        test = std::make_unique<TestEngine>(PROJECT_FOLDER);
        test->renderer().shown = true;
    }
    void TearDown(benchmark::State&) override { test.reset(); }
    void measure(benchmark::State& state) {
        test->frames(2);
        for (auto _ : state) {
            test->engine.frame();
            test->engine.draw();
        }
        Joiner joiner;
        state.counters["calls"] =
            double(joiner.join(test->picture(), test->engine.screen.size()).batches.size());
        state.counters["quads"] = double(test->picture().quads.size());
    }

    std::unique_ptr<TestEngine> test;
};

// A full screen: rows with a frame, a picture, a button and texts; the budget is 0.1 ms.
BENCHMARK_F(Frame, widgets1500With20Moving)(benchmark::State& state) {
    Node& screen = test->scene().add(make<Layout>(Size{640, 960}));
    int moving = 0;
    for (int i = 0; i < 300; ++i) {
        Node& row = screen.add(make<Image>("ui/kit/slot_1"));
        const int line = i / 15;
        row.setPosition(float(i % 15) * 40, float(line) * 48);
        row.add(make<Image>("ui/kit/slot_2"));
        row.add(make<Button>("ui/kit/plus_0"));
        row.add(make<Label>("道友", 18));
        row.add(make<Label>("86", 18)).setOutline(black, 2);
        if (i % 15 == 0) {
            ++moving;
            row.run(forever(sequence(moveBy(0.5f, {20, 0}), moveBy(0.5f, {-20, 0}))));
        }
    }
    measure(state);
}

// The same, with nothing that moves.
BENCHMARK_F(Frame, stillScreen)(benchmark::State& state) {
    for (int i = 0; i < 1500; ++i) test->scene().add(make<Image>("ui/kit/slot_1"));
    measure(state);
}

BENCHMARK_F(Frame, sprites1000Moving)(benchmark::State& state) {
    for (int i = 0; i < 1000; ++i) {
        Node& sprite = test->scene().add(make<Image>("ui/kit/dot"));
        const int line = i / 40;
        sprite.setPosition(float(i % 40) * 16, float(line) * 30);
        sprite.run(forever(sequence(moveBy(0.5f, {20, 0}), moveBy(0.5f, {-20, 0}))));
    }
    measure(state);
}

// Six fighters and their pets, all of whom attack and are hit at once; the budget is 1 ms and 40 calls.
BENCHMARK_F(Frame, fight)(benchmark::State& state) {
    const auto play = [&](Node& parent, const std::string& folder, const std::string& name,
                          const std::string& movement, int z) -> Armature& {
        test->engine.armatures.add("animation/" + folder + "/" + name);
        Armature& figure = parent.add(make<Armature>(name), z);
        figure.onComplete([&figure](const std::string& last) { figure.play(last); });
        figure.play(movement);
        return figure;
    };
    // What the home has loaded before parts the figures' pictures among several textures.
    std::vector<PictureRef> home;
    for (const char* folder : {"ui/kit", "animation/home", "animation/character"})
        for (const auto& file :
             std::filesystem::recursive_directory_iterator(PROJECT_FOLDER "/res/" + std::string(folder)))
            if (file.path().extension() == ".png")
                home.push_back(test->engine.pictures.get(
                    std::filesystem::relative(file.path(), PROJECT_FOLDER "/res").string()));
    test->engine.pictures.atlas.makeRoom();
    test->scene().add(make<Image>("scene/pveMap_1.jpg")).setPosition(320, 480);
    const struct {
        const char *folder, *name, *effect;
    } fighters[] = {
        {"battle/player", "back_nan_lqfr", "ltwj"},
        {"battle/player", "back_nv_hcfy", "mshc"},
        {"battle/player", "back_nan_mncq", "BloodReturn"},
        {"battle/monster/back/fenghuang_back", "fenghuang_back", "siwangtexiao"},
        {"battle/monster/back/jiuweihu_back", "jiuweihu_back", "CommonHit"},
        {"battle/monster/back/huoqilin_back", "huoqilin_back", "CommonHit"},
        {"battle/player", "front_nv_lqfr", "yls"},
        {"battle/player", "front_nan_hcfy", "BloodReturn"},
        {"battle/player", "front_nv_mncq", "CommonHit"},
        {"battle/monster/front/xiezi_front", "xiezi_front", "siwangtexiao"},
        {"battle/monster/front/baozi_front", "baozi_front", "CommonHit"},
        {"battle/monster/front/niutou_front", "niutou_front", "CommonHit"},
    };
    for (int i = 0; const auto& [folder, name, effect] : fighters) {
        Armature& figure = play(test->scene(), folder, name, "attack", 0);
        figure.setPosition(float(i % 3) * 180 + 140, float(i / 3) * 200 + 200);
        figure.add(make<Image>("ui/ui_res/yinying"), -1);
        figure.add(make<Label>("云中鹤", 24), 1).setOutline(black, 1);
        for (const char* bar : {"ui/ui_res/pve_guaiwu_xuetiaodi_img", "ui/ui_res/pve_guaiwu_xuetiao_img",
                                "ui/ui_res/pve_guaiwu_nuqi_img"})
            figure.add(make<Bar>(bar), 1).setPosition(0, -20);
        for (const char* buff : {"pet/skill/cszj", "pet/skill/fzjs"})
            figure.add(make<Image>(buff), 1).setScale(0.2f);
        play(figure, std::string("skill/") + effect, effect, "Animation1", 100);
        Label& number = figure.add(make<Label>("-1234"), 150);
        number.setFont("fonts/hurtFnt.fnt");
        number.run(forever(
            sequence(scaleTo(0.1f, 1.2f), scaleTo(0.1f, 1), moveBy(0.5f, {0, 50}), moveBy(0, {0, -50}))));
        ++i;
    }
    measure(state);
}

}  // namespace
