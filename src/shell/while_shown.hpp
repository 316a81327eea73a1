#pragma once

#include <functional>
#include <type_traits>

#include "engine/scene/node.hpp"

// For what the player may leave before it comes, such as an answer or a choice: then nothing happens. What a
// panel opens with open() has its callbacks wrapped like this already.
//     session.panels.showLackPanel(kind, whileShown(*this, [this] { update(); }));
template <class Callback>
auto whileShown(Node& screen, Callback callback) {
    return [life = Life(screen.visit()), callback = std::move(callback)](const auto&... values) {
        using Result = decltype(callback(values...));
        if (life.ended()) return Result();
        return callback(values...);
    };
}
template <class Result, class... Values>
std::function<Result(Values...)> whileShown(Node& screen, std::function<Result(Values...)> callback) {
    if (!callback) return {};
    return [life = Life(screen.visit()), callback = std::move(callback)](Values... values) {
        if (life.ended()) return Result();
        return callback(std::forward<Values>(values)...);
    };
}

template <class Value>
concept Callable = requires {
    &std::decay_t<Value>::operator();
};
