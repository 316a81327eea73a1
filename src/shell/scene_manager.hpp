#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/engine.hpp"
#include "shell/screens.hpp"

// Opens the screens: those that lie over everything, at the root of the running scene, and the main panels.
class SceneManager : public Owner {
public:
    explicit SceneManager(Session& session) : session(session) {}

    // ---- Over the running scene. The panel's class name becomes its node's name.

    //     session.panels.popUIToRoot<DialogAsk>("End_1", [] { … });
    template <class Panel, class... Args>
    Panel& popUIToRoot(Args&&... args) {
        auto panel = std::make_shared<Panel>(session, std::forward<Args>(args)...);
        addToRoot(panel);
        return *panel;
    }
    // Through a door. A screen that does not exist yet only says so.
    template <class... Args>
    BaseUI* popUIToRoot(const Door<Args...>& door, std::type_identity_t<Args>... args) {
        return openDoor(door.name, EventArgs::of(std::move(args)...));
    }
    template <class Panel>
    Panel* getUIInRoot() const {
        for (const NodeRef& child : root().children())
            if (auto* panel = dynamic_cast<Panel*>(child.get())) return panel;
        return nullptr;
    }
    BaseUI* getUIInRoot(std::string_view name) const;
    // At once; removeUIInRootWithAnim lets them close in their own way.
    void removeUIInRoot(std::initializer_list<std::string_view> names);
    void removeUIInRootWithAnim(std::initializer_list<std::string_view> names);

    // Tells that a screen does not exist yet.
    void tellClosedDoor();

private:
    Scene& root() const { return *engine().director.runningScene(); }
    void addToRoot(std::shared_ptr<BaseUI> panel);
    BaseUI* openDoor(std::string_view name, const EventArgs& args);

    Session& session;
};
