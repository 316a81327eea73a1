#pragma once

#include <array>
#include <functional>
#include <stdexcept>
#include <string>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "core/record_json.hpp"
#include "net/cmd.hpp"
#include "server/deeds.hpp"
#include "server/player.hpp"
#include "server/refusal.hpp"
#include "server/world.hpp"

// What the server can do, by command number. A handler names the fields of the request that it reads and
// takes them as typed values; what is missing or of a wrong kind is 0 or empty.
//
//     commands.on(Cmd::LIKE, {"otherId"}, [](Player& self, World& world, const std::string& otherId) {
//         Player& other = world.player(otherId);
//         self.onceToday("like " + otherId, ErrorCode::LIKE_HAS_TODAY);
//         other.data.glamour++;
//         return Json{{"pick", 5}};
//     });
//
// It gives the message of the reply, or nothing; a message without `result` gets 1. What it changed in
// players and their belongings travels by itself. A Refusal ends it, and then nothing has changed.
class Commands {
public:
    using Handler = std::function<Json(Player& self, World& world, const Json& request)>;

    template <class Function>
    void on(Cmd::Number code, Function handler) {
        add(code, std::array<const char*, 0>(), std::function(std::move(handler)));
    }
    template <size_t count, class Function>
    void on(Cmd::Number code, const char* const (&fields)[count], Function handler) {
        add(code, std::to_array(fields), std::function(std::move(handler)));
    }

    // What residents do without being asked.
    Deeds deeds;

    const Handler* find(int code) const {
        const auto found = handlers.find(code);
        return found == handlers.end() ? nullptr : &found->second;
    }

private:
    template <size_t count, class Answer, class... Values>
    void add(Cmd::Number code, std::array<const char*, count> fields,
             std::function<Answer(Player&, World&, Values...)> handler) {
        static_assert(count == sizeof...(Values), "each named field is one argument");
        if (find(code)) throw std::logic_error("two commands have the number " + std::to_string(code));
        handlers[code] = [fields, handler = std::move(handler)](Player& self, World& world,
                                                                const Json& request) -> Json {
            std::tuple<std::decay_t<Values>...> values;
            return [&]<size_t... i>(std::index_sequence<i...>)->Json {
                (readValue(member(request, fields[i]), std::get<i>(values)), ...);
                if constexpr (std::is_void_v<Answer>) {
                    handler(self, world, std::get<i>(values)...);
                    return Json::object();
                } else {
                    return handler(self, world, std::get<i>(values)...);
                }
            }
            (std::index_sequence_for<Values...>());
        };
    }

    std::unordered_map<int, Handler> handlers;
};

// One function for each file of server/commands/.
void registerCommands(Commands& commands);
