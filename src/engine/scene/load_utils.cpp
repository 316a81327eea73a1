#include "engine/scene/load_utils.hpp"

static void load(double count, int step, Node& node, std::function<void(int)> callback) {
    node.onFrame([&node, count, step, callback = std::move(callback), next = 0](double) mutable {
        if (next >= count) return node.onFrame(nullptr);
        const int index = next;
        next += step;
        callback(index);
    });
}

void LoadUtils::loadBy1FPS(double count, Node& node, std::function<void(int)> callback) {
    load(count, 1, node, std::move(callback));
}

void LoadUtils::load2By1FPS(double count, Node& node, std::function<void(int)> callback) {
    load(count, 2, node, std::move(callback));
}
