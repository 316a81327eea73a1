#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "core/clock.hpp"
#include "core/events.hpp"

// A name of the hub with the kinds of values that it carries.
template <class... Values>
struct HubEvent {
    std::string_view name;
};

// The hub through which screens that do not know each other tell that something changed. A name has one
// callback: the latest registration wins. Also the order in which open screens are offered the back key.
class EventManager {
public:
    explicit EventManager(const Clock& clock) : clock(clock) {}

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

    // Puts a screen into the chain, under one of the fixed names that tell its place. `shown` says whether it
    // is open.
    void pushBackKeyEvent(std::string_view name, std::function<void()> close, std::function<bool()> shown,
                          const Owner& owner);
    // Offers the back key along the chain. True when nobody took it. Two presses within two seconds close one
    // screen: the second is taken and does nothing.
    bool callBackKeyEvent();

private:
    struct Registration {
        EventCallback callback;
        const Owner* owner;
        Life life;
    };
    struct BackKey {
        std::function<void()> close;
        std::function<bool()> shown;
        Life life;
    };

    void hold(std::string_view name, EventCallback callback, const Owner& owner);
    void release(std::string_view name, const Owner& owner);
    void run(std::string_view name, const EventArgs& args);

    const Clock& clock;
    std::unordered_map<std::string, Registration> events;
    std::unordered_map<std::string_view, BackKey> backKeys;
    long backKeyTime = 0;
};
