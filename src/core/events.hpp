#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/owner.hpp"

// What an event carries: any values, read back with their type. An absent one, or one of another type, gives
// the stand-in, as listeners are written apart from those who post.
class EventArgs {
public:
    template <class... Values>
    static EventArgs of(Values&&... values) {
        EventArgs args;
        (args.values.emplace_back(std::forward<Values>(values)), ...);
        return args;
    }

    void add(auto value) { values.emplace_back(std::move(value)); }

    template <class Value>
    Value get(size_t index, Value standIn = {}) const {
        const Value* value = index < values.size() ? std::any_cast<Value>(&values[index]) : nullptr;
        return value ? *value : standIn;
    }
    size_t size() const { return values.size(); }

private:
    std::vector<std::any> values;
};

using EventCallback = std::function<void(const EventArgs&)>;

// An event's name with the kinds of values that it carries, so that those who post and those who listen
// agree.
template <class... Values>
struct Event {
    std::string_view name;
};

// Events with any number of listeners, which end with their owners. Posting calls all of them before it
// returns, in the order of registration; listeners may come and go meanwhile.
class Events {
public:
    void listen(std::string_view name, EventCallback callback, Life life);
    template <class... Values>
    void listen(const Event<Values...>& event, std::type_identity_t<std::function<void(Values...)>> callback,
                Life life) {
        auto unpack = [callback = std::move(callback)](const EventArgs& args) {
            [&]<size_t... index>(std::index_sequence<index...>) { callback(args.get<Values>(index)...); }
            (std::index_sequence_for<Values...>());
        };
        listen(event.name, std::move(unpack), std::move(life));
    }

    template <class... Values>
    void post(std::string_view name, Values&&... values) {
        run(name, EventArgs::of(std::forward<Values>(values)...));
    }
    template <class... Values>
    void post(const Event<Values...>& event, std::type_identity_t<Values>... values) {
        run(event.name, EventArgs::of(std::move(values)...));
    }

private:
    struct Listener {
        EventCallback callback;
        Life life;
    };

    void run(std::string_view name, const EventArgs& args);

    std::unordered_map<std::string, std::vector<std::shared_ptr<Listener>>> listeners;
};
