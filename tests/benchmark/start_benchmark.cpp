#include <benchmark/benchmark.h>

#include "app/app.hpp"
#include "engine/platform/window.hpp"
#include "support/temporary_folder.hpp"

// From the window to the first picture; the budget is 0.5 s. Run it with SDL_VIDEODRIVER=offscreen.
static void startToFirstPicture(benchmark::State& state) {
    for (auto _ : state) {
        const TemporaryFolder own;
        Window window("Mistpeak", 640, 1138);
        Engine engine(PROJECT_FOLDER, own.path, window.screen(), window.devices());
        App app(Settings{});
        app.start();
        engine.frame();
        engine.draw();
    }
}
BENCHMARK(startToFirstPicture)->Iterations(5)->Unit(benchmark::kMillisecond);
