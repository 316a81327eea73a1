#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "core/clock.hpp"
#include "core/events.hpp"

// The hub through which screens that do not know each other tell that something changed. A name has one
// callback: the latest registration wins. Also the order in which open screens are offered the back key.
class EventManager {
public:
    explicit EventManager(const Clock& clock) : clock(clock) {}

    // The callback falls silent with its owner.
    void push(std::string_view name, EventCallback callback, const Owner& owner);
    // Gives the name up, unless somebody else has taken it since.
    void pop(std::string_view name, const Owner& owner);

    // Runs the callback before it returns. Does nothing for a name that nobody holds.
    template <class... Values>
    void call(std::string_view name, Values&&... values) {
        run(name, EventArgs::of(std::forward<Values>(values)...));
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

    void run(std::string_view name, const EventArgs& args);

    const Clock& clock;
    std::unordered_map<std::string, Registration> events;
    std::unordered_map<std::string_view, BackKey> backKeys;
    long backKeyTime = 0;
};
