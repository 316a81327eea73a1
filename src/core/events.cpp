#include "core/events.hpp"

void Events::add(std::string_view name, EventCallback callback, Life life) {
    auto& list = listeners[std::string(name)];
    std::erase_if(list, [](const auto& listener) { return listener->life.ended(); });
    list.push_back(std::make_shared<Listener>(Listener{std::move(callback), std::move(life)}));
}

void Events::run(std::string_view name, const EventArgs& args) {
    const auto found = listeners.find(std::string(name));
    if (found == listeners.end()) return;
    const auto list = found->second;  // listeners may register others meanwhile
    for (const auto& listener : list)
        if (!listener->life.ended()) listener->callback(args);
}
