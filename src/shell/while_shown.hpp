#pragma once

#include "engine/scene/node.hpp"

// For what the player may leave before it comes, such as an answer or a choice: then nothing happens.
//     open<DialogAsk>("equip_gc_good", whileShown(*this, [this] { melt(); }));
template <class Callback>
auto whileShown(Node& screen, Callback callback) {
    return [life = Life(screen.visit()), callback = std::move(callback)](const auto&... values) {
        if (!life.ended()) callback(values...);
    };
}
