#include <benchmark/benchmark.h>

#include "engine/armature/armature.hpp"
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
        state.counters["calls"] = double(test->picture().batches.size());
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

// Twelve fighters and their effects.
BENCHMARK_F(Frame, fight)(benchmark::State& state) {
    Armatures& armatures = test->engine.armatures;
    armatures.add("animation/battle/player/front_nan_lqfr");
    armatures.add("animation/ui/levelUp/levelUp");
    for (int i = 0; i < 12; ++i)
        for (const char* name : {"front_nan_lqfr", "levelUp"}) {
            Armature& figure = test->scene().add(make<Armature>(name));
            figure.setPosition(float(i) * 50, 400);
            const std::string first = armatures.find(name)->movements.front().name;
            figure.onComplete([&figure, first](const std::string&) { figure.play(first); });
            figure.play(first);
        }
    measure(state);
}

}  // namespace
