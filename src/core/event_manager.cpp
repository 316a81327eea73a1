#include "core/event_manager.hpp"

void EventManager::hold(std::string_view name, EventCallback callback, const Owner& owner) {
    events[std::string(name)] = {std::move(callback), &owner, owner};
}

void EventManager::release(std::string_view name, const Owner& owner) {
    const auto found = events.find(std::string(name));
    if (found != events.end() && found->second.owner == &owner) events.erase(found);
}

void EventManager::run(std::string_view name, const EventArgs& args) {
    const auto found = events.find(std::string(name));
    if (found == events.end() || found->second.life.ended()) return;
    const EventCallback callback = found->second.callback;  // it may push and pop names
    callback(args);
}
