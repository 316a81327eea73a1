// One life of a player that never tires: see tools/monkey.
#include <sqlite3.h>

#include <cstdlib>

#include "core/log.hpp"
#include "monkey/monkey.hpp"

static Monkey* player = nullptr;

static void tellEnd() {
    if (!player) return;
    constexpr size_t told = 40;
    const auto& deeds = player->deeds();
    for (size_t i = deeds.size() - std::min(told, deeds.size()); i < deeds.size(); ++i)
        fmt::print(stderr, "{}\n", deeds[i]);
    player = nullptr;
}

// The sanitizers call this before they end the program.
extern "C" [[gnu::weak]] void __sanitizer_set_death_callback(void (*callback)());
extern "C" const char* __asan_default_options() { return "handle_abort=1"; }
extern "C" const char* __ubsan_default_options() { return "print_stacktrace=1"; }

// monkey SEED [STEPS [tell]]
int main(int count, char** words) {
    setenv("TZ", "Asia/Shanghai", 1);
    const std::uint64_t seed = count > 1 ? std::strtoull(words[1], nullptr, 10) : 1;
    const int steps = count > 2 ? std::atoi(words[2]) : 3000;
    if (__sanitizer_set_death_callback) __sanitizer_set_death_callback(tellEnd);
    sqlite3_test_control(SQLITE_TESTCTRL_PRNG_SEED, int(seed) + 1,
                         nullptr);  // players are searched in its order
    Monkey monkey(seed);
    monkey.tells = count > 3;
    player = &monkey;
    int result = 0;
    try {
        monkey.play(steps);
    } catch (const std::exception& error) {
        tellEnd();
        fmt::print(stderr, "{}\n", error.what());
        result = 1;
    }
    player = nullptr;
    Log::redirect({});
    return result;
}
