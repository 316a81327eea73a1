#include "shell/scene_manager.hpp"

#include "shell/base_ui.hpp"
#include "shell/class_name.hpp"

// Pop-ups of the running scene.
constexpr int rootZ = 666;

void SceneManager::addToRoot(std::shared_ptr<BaseUI> panel) {
    panel->name = className(typeid(*panel));
    root().add(std::move(panel), rootZ);
}

BaseUI* SceneManager::openDoor(std::string_view name, const EventArgs& args) {
    const std::shared_ptr<BaseUI> panel = session.program.screens.make(name, session, args);
    if (panel)
        addToRoot(panel);
    else
        tellClosedDoor();
    return panel.get();
}

BaseUI* SceneManager::getUIInRoot(std::string_view name) const {
    return dynamic_cast<BaseUI*>(root().childByName(name));
}

void SceneManager::removeUIInRoot(std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names)
        if (Node* panel = root().childByName(name)) panel->removeFromParent();
}

void SceneManager::removeUIInRootWithAnim(std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names)
        if (BaseUI* panel = getUIInRoot(name)) panel->close();
}

void SceneManager::tellClosedDoor() {
    session.model.events.post(ModelEvent::actionTip, std::string("暂未开放"));
}
