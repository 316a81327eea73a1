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

#include "core/guard.hpp"
#include "core/owner.hpp"

// Values on their way to somebody who knows their types: an event's, or what a screen is opened with. Absent
// ones are 0 or empty.
class EventArgs {
public:
    template <class... Values>
    static EventArgs of(Values&&... values) {
        EventArgs args;
        (args.values.emplace_back(std::forward<Values>(values)), ...);
        return args;
    }

    template <class Value>
    Value get(size_t index) const {
        const Value* value = index < values.size() ? std::any_cast<Value>(&values[index]) : nullptr;
        return value ? *value : Value{};
    }

private:
    std::vector<std::any> values;
};

using EventCallback = std::function<void(const EventArgs&)>;

template <class... Values>
EventCallback unpacking(std::function<void(Values...)> callback) {
    return [callback = std::move(callback)](const EventArgs& args) {
        [&]<size_t... index>(std::index_sequence<index...>) { guarded(callback, args.get<Values>(index)...); }
        (std::index_sequence_for<Values...>());
    };
}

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
    template <class... Values>
    void listen(const Event<Values...>& event, std::type_identity_t<std::function<void(Values...)>> callback,
                Life life) {
        add(event.name, unpacking<Values...>(std::move(callback)), std::move(life));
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

    void add(std::string_view name, EventCallback callback, Life life);
    void run(std::string_view name, const EventArgs& args);

    std::unordered_map<std::string, std::vector<std::shared_ptr<Listener>>> listeners;
};
