#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "core/events.hpp"

// A name of the hub with the kinds of values that it carries.
template <class... Values>
struct HubEvent {
    std::string_view name;
};

// The hub through which screens that do not know each other tell that something changed. A name has one
// callback: the latest registration wins.
class EventManager {
public:
    // The callback falls silent with its owner.
    template <class... Values>
    void push(const HubEvent<Values...>& event, std::type_identity_t<std::function<void(Values...)>> callback,
              const Owner& owner) {
        hold(event.name, unpacking<Values...>(std::move(callback)), owner);
    }
    // Gives the name up, unless somebody else has taken it since.
    template <class... Values>
    void pop(const HubEvent<Values...>& event, const Owner& owner) {
        release(event.name, owner);
    }

    // Runs the callback before it returns. Does nothing for a name that nobody holds.
    template <class... Values>
    void call(const HubEvent<Values...>& event, std::type_identity_t<Values>... values) {
        run(event.name, EventArgs::of(std::move(values)...));
    }

private:
    struct Registration {
        EventCallback callback;
        const Owner* owner;
        Life life;
    };

    void hold(std::string_view name, EventCallback callback, const Owner& owner);
    void release(std::string_view name, const Owner& owner);
    void run(std::string_view name, const EventArgs& args);

    std::unordered_map<std::string, Registration> events;
};
