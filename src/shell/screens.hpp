#pragma once

#include <cstdlib>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/class_name.hpp"
#include "doors/door.hpp"

class BaseUI;
class Scene;
class Session;

// What a screen is opened with, from words that a developer has typed; what is neither number nor text is
// empty.
template <class... Args>
EventArgs argsFrom(const std::vector<std::string>& words) {
    const auto read = [&words]<class Arg>(std::type_identity<Arg>, size_t index) {
        Arg arg{};
        if constexpr (std::is_same_v<Arg, std::string>) {
            if (index < words.size()) arg = words[index];
        } else if constexpr (std::is_arithmetic_v<Arg>) {
            if (index < words.size()) arg = Arg(std::atof(words[index].c_str()));
        }
        return arg;
    };
    return [&]<size_t... index>(std::index_sequence<index...>) {
        return EventArgs::of(read(std::type_identity<Args>(), index)...);
    }
    (std::index_sequence_for<Args...>());
}

// Every screen that somebody opens through a door, or by its panel tag. Filled by src/app/screens.cpp.
class Screens {
public:
    // The screen's constructor takes the session and then what the door names.
    template <class Panel, class... Args>
    void add(const Door<Args...>& door) {
        readers[std::string(door.name)] = &argsFrom<Args...>;
        byName[std::string(door.name)] = [](Session& session, const EventArgs& args) {
            return [&]<size_t... index>(std::index_sequence<index...>)->std::shared_ptr<BaseUI> {
                return std::make_shared<Panel>(session, args.get<Args>(index)...);
            }
            (std::index_sequence_for<Args...>());
        };
    }
    // Its constructor takes the session, its setParams() what the door names.
    template <class Panel, class... Args>
    void add(const PanelDoor<Args...>& door) {
        tags[className(typeid(Panel))] = door.tag;
        readers[className(typeid(Panel))] = &argsFrom<Args...>;
        byTag[door.tag] = {
            [](Session& session) -> std::shared_ptr<BaseUI> { return std::make_shared<Panel>(session); },
            []([[maybe_unused]] BaseUI& panel, [[maybe_unused]] const EventArgs& args) {
                if constexpr (sizeof...(Args) > 0) [&]<size_t... index>(std::index_sequence<index...>) {
                        static_cast<Panel&>(panel).setParams(args.get<Args>(index)...);
                    }
                (std::index_sequence_for<Args...>());
            }};
    }

    template <class NextScene>
    void add(const SceneDoor& door) {
        scenes[std::string(door.name)] = [](Session& session) -> std::shared_ptr<Scene> {
            return std::make_shared<NextScene>(session);
        };
    }

    // All of them, for checks; a panel goes by its tag's number.
    struct Opener {
        std::string name;
        std::function<std::shared_ptr<BaseUI>(Session&, const EventArgs&)> open;
    };
    std::vector<Opener> all() const {
        std::vector<Opener> openers;
        for (const auto& [name, create] : byName) openers.push_back({name, create});
        for (const auto& [tag, panel] : byTag)
            openers.push_back({std::to_string(tag), [panel = panel](Session& session, const EventArgs& args) {
                                   const std::shared_ptr<BaseUI> made = panel.make(session);
                                   panel.setParams(*made, args);
                                   return made;
                               }});
        return openers;
    }

    // Nothing for a screen that does not exist yet.
    std::shared_ptr<BaseUI> make(std::string_view name, Session& session, const EventArgs& args) const {
        const auto found = byName.find(name);
        return found == byName.end() ? nullptr : found->second(session, args);
    }
    std::shared_ptr<BaseUI> make(int panelTag, Session& session) const {
        const auto found = byTag.find(panelTag);
        return found == byTag.end() ? nullptr : found->second.make(session);
    }
    void setParams(int panelTag, BaseUI& panel, const EventArgs& args) const {
        byTag.at(panelTag).setParams(panel, args);
    }
    std::shared_ptr<Scene> make(const SceneDoor& door, Session& session) const {
        const auto found = scenes.find(door.name);
        return found == scenes.end() ? nullptr : found->second(session);
    }
    // The tag of a panel by its class; 0: none.
    int tagOf(std::string_view panelClass) const {
        const auto found = tags.find(panelClass);
        return found == tags.end() ? 0 : found->second;
    }
    EventArgs readArgs(std::string_view name, const std::vector<std::string>& words) const {
        const auto found = readers.find(name);
        return found == readers.end() ? EventArgs() : found->second(words);
    }
    bool has(std::string_view name) const { return byName.contains(name); }
    bool has(int panelTag) const { return byTag.contains(panelTag); }
    bool has(const SceneDoor& door) const { return scenes.contains(door.name); }

private:
    std::map<std::string, std::function<std::shared_ptr<BaseUI>(Session&, const EventArgs&)>, std::less<>>
        byName;
    struct Tagged {
        std::function<std::shared_ptr<BaseUI>(Session&)> make;
        std::function<void(BaseUI&, const EventArgs&)> setParams;
    };
    std::map<int, Tagged> byTag;
    std::map<std::string, int, std::less<>> tags;
    std::map<std::string, EventArgs (*)(const std::vector<std::string>& words), std::less<>> readers;
    std::map<std::string, std::function<std::shared_ptr<Scene>(Session&)>, std::less<>> scenes;
};
