#include "core/event_manager.hpp"

#include <algorithm>
#include <array>

#include "core/log.hpp"

// Who closes first.
constexpr std::array<std::string_view, 27> backKeyOrder = {
    "friendSearchBackKeyClick", "noticeOkKeyClick",      "signCloseKeyClick",     "inviteCloseKeyClick",
    "sweepBackKeyClick",        "battleBackKeyClick",    "roleInfoBackKeyClick1", "roleInfoBackKeyClick2",
    "exeTimeBackKeyClick",      "exeInfoBackKeyClick",   "exeRoleBackKeyClick",   "otherInfoBackKeyClick",
    "cuilianBackKeyClick",      "dialogAskBackKeyClick", "settingBackKeyClick",   "moreBackKeyClick",
    "petInfoBackKeyClick",      "talkBackKeyClick1",     "talkBackKeyClick2",     "talkBackKeyClick3",
    "talkBackKeyClick4",        "pvpAwardBackKeyClick",  "pvpBackKeyClick",       "zhuaDanluBackKeyClick",
    "liandanBackKeyClick",      "backKeyClick",          "pveBackKeyClick"};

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

void EventManager::pushBackKeyEvent(std::string_view name, std::function<void()> close,
                                    std::function<bool()> shown, const Owner& owner) {
    const auto known = std::find(backKeyOrder.begin(), backKeyOrder.end(), name);
    if (known == backKeyOrder.end())
        return Log::warnOnce("\"{}\" has no place in the order of the back key", name);
    backKeys[*known] = {std::move(close), std::move(shown), owner};
}

bool EventManager::callBackKeyEvent() {
    for (const std::string_view name : backKeyOrder) {
        const auto found = backKeys.find(name);
        if (found == backKeys.end() || found->second.life.ended() || !found->second.shown()) continue;
        const long now = long(clock.now());
        if (now - backKeyTime > 1) {
            backKeyTime = now;
            const auto close = found->second.close;
            close();
        }
        return false;
    }
    return true;
}
