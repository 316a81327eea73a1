#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "support/device.hpp"

#include "config/config_item.hpp"

// A thousand replies of ten fields and three items, merged while the player owns 500 items.
static void mergeReplies(benchmark::State& state) {
    Device device;
    const auto model = device.signIn("77");
    const auto& kinds = gameTables().item.all();
    Json items = Json::array();
    for (int id = 1; id <= 500; ++id) {
        const int kind = kinds[size_t(id) % kinds.size()]->id;
        items.push_back({{"id", id}, {"tid", kind}, {"amt", 5}});
    }
    model->bag.formatItemData(items);

    std::vector<Json> replies;
    for (int i = 0; i < 1000; ++i) {
        // One item changes, one is new, one goes.
        const Json changes = {{{"id", i % 400 + 1}, {"amt", i % 7 + 1}},
                              {{"id", 1000 + i}, {"tid", 10021}, {"amt", 1}},
                              {{"id", 1000 + i - 1}, {"amt", 0}}};
        replies.push_back(
            {{"playerJMsg",
              {{"level", 30 + i / 100},
               {"exp", i * 100},
               {"money", 5000 + i},
               {"gold", i},
               {"execution", i % 20},
               {"ectTime", Device::noon},
               {"stage", i / 10},
               {"pulseValue", i % 50},
               {"skills", {1, 11, 21}},
               {"equipments", {{{"id", 1}, {"tid", 10067}, {"implv", 3}, {"ext", "1_18|31_4"}}}}}},
             {"itemJMsgs", changes}});
    }
    for (auto _ : state)
        for (const Json& reply : replies) model->merge(reply);
}
BENCHMARK(mergeReplies)->Unit(benchmark::kMillisecond);
