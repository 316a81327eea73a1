#pragma once

#include <string_view>
#include <tuple>
#include <utility>

#include "core/event_manager.hpp"
#include "data/game_const.hpp"

// A way from one feature into a screen of another: the screen's name and what it is opened with. So nobody
// includes a foreign screen, and a door may be there before its room. Each feature's doors stand in its
// header in src/doors/, together with the names of the event hub that others may call.
template <class... Args>
struct Door {
    std::string_view name;
};

// A main panel, or a pop-up of the home: it goes by its tag. What it is opened with reaches its setParams(),
// before each showing.
template <class... Args>
struct PanelDoor {
    int tag;

    // What is left out is 0 or empty.
    template <class... Given>
    static EventArgs args(Given&&... given) {
        static_assert(sizeof...(Given) <= sizeof...(Args), "the panel isn't opened with so much");
        std::tuple<Args...> all;
        const auto take = []<class Arg>(Arg& place, std::type_identity_t<Arg> value) {
            place = std::move(value);
        };
        [&]<size_t... index>(std::index_sequence<index...>) {
            (take(std::get<index>(all), std::forward<Given>(given)), ...);
        }
        (std::index_sequence_for<Given...>());
        return std::apply([](auto&... values) { return EventArgs::of(std::move(values)...); }, all);
    }
};

// The same for a whole scene, which takes the place of the running one.
struct SceneDoor {
    std::string_view name;
};
