#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/class_name.hpp"
#include "engine/engine.hpp"
#include "shell/screens.hpp"

// Opens the screens.
//
// Main panels fill the screen. One is shown at a time, in a layer with a back button over the view that hosts
// them: the home, the stage map, the arena or another player's home. They and the host's pop-ups are opened
// by their panel tag, and how each leaves is a row of a table. Everything else lies at the root of the
// running scene.
//
// Escape, or a phone's back key, goes to the screen that opened last: BaseUI::onBackKey().
//
// A screen that does not exist yet only says so; what would open by itself asks exists() first.
class SceneManager : public Owner {
public:
    explicit SceneManager(Session& session) : session(session) {}
    ~SceneManager();

    // ---- Main panels

    // Shows it in place of the present one, which first leaves in its own way. Asked for the one that is
    // shown, closes it. What is left out of the arguments is 0 or empty.
    //     session.panels.showMainPanel(Doors::Shop, 2);
    template <class... Args, class... Given>
    void showMainPanel(const PanelDoor<Args...>& door, Given&&... given) {
        showPanel(door.tag, door.args(std::forward<Given>(given)...));
    }
    // A way back that remembers a tag.
    void showMainPanel(int tag) { showPanel(tag, {}); }
    // The same, but the one that is shown stays and turns to what is asked for.
    template <class... Args, class... Given>
    void turnMainPanel(const PanelDoor<Args...>& door, Given&&... given) {
        turnPanel(door.tag, door.args(std::forward<Given>(given)...));
    }
    // Also closes the pop-ups that take the place of a main panel.
    void closeMainPanel();
    // What the back button does: mostly closes, sometimes leads to another panel.
    void goBack();
    // Back to where the panel was opened from; as long as that isn't there, it just closes.
    template <class... Args, class... Given>
    void goBackTo(const PanelDoor<Args...>& door, Given&&... given) {
        if (!exists(door)) return closeMainPanel();
        showMainPanel(door, std::forward<Given>(given)...);
    }
    // The tag of the main panel; 0: none. And of the one before it.
    int curType() const { return current; }
    BaseUI* mainPanel() const { return curPanel.get(); }
    int tagOld() const { return previous; }
    // A scene pushed over the panel closes it, unless this was set to false just before.
    bool needCloseMainPanel = true;

    // ---- Pop-ups of the host: furnace, seal altar, estate, forge …

    template <class... Args, class... Given>
    void popPanel(const PanelDoor<Args...>& door, Given&&... given) {
        popPanel(door.tag, door.args(std::forward<Given>(given)...));
    }
    void removePanel(int tag);
    // None when it isn't on the screen.
    BaseUI* getPanel(int tag) const;

    // The view that shows panels from now on. Main panels and most pop-ups lie in `back`, the others in
    // `front`, over the view's own buttons; the lowest `foot` of the screen belongs to those.
    void setHost(Node& back, Node& front, float foot = 0);

    // ---- At the root of the running scene. The name of its door, or else of its class, becomes its node's.

    //     session.panels.popUIToRoot<DialogAsk>("End_1", [] { … });
    template <class Panel, class... Args>
    Panel& popUIToRoot(Args&&... args) {
        auto panel = std::make_shared<Panel>(session, std::forward<Args>(args)...);
        addToRoot(panel, className(typeid(Panel)));
        return *panel;
    }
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
    template <class... Args>
    BaseUI* getUIInRoot(const Door<Args...>& door) const {
        return getUIInRoot(door.name);
    }
    // At once, without their own way of closing.
    void removeUIInRoot(std::initializer_list<std::string_view> names);
    // All of them: what opens next lies below.
    void clearRoot();

    // The player is short of something (a GameConst::Lack): shows where to get it. `bought` runs when the
    // panel has helped.
    void showLackPanel(int kind, std::function<void()> bought = {});

    // ---- What all opened screens share

    // For whoever places a screen by himself: it takes no taps for a moment, as a double click is meant for
    // what was there before, and the back key reaches it.
    void opened(BaseUI& screen);
    // False when no screen is open. Two presses within two seconds close one: the second does nothing.
    bool onBackKey();

    // ---- Doors without a room

    template <class... Args>
    bool exists(const Door<Args...>& door) const {
        return existsScreen(door.name);
    }
    template <class... Args>
    bool exists(const PanelDoor<Args...>& door) const {
        return existsPanel(door.tag);
    }
    void tellClosedDoor();
    // What stands behind a door, for the caller to place. None when it says that it is closed.
    template <class... Args>
    std::shared_ptr<BaseUI> makeScreen(const Door<Args...>& door, std::type_identity_t<Args>... args) {
        return makeScreen(door.name, EventArgs::of(std::move(args)...));
    }

    // For developers: a screen by its class or its door's name, and what it is opened with, in typed words:
    // "ChatOther 10005 云中鹤 1". False when there is none.
    bool openByHand(const std::string& words);

private:
    class Layer;

    Scene& root() const { return *engine().director.runningScene(); }
    void addToRoot(const std::shared_ptr<BaseUI>& panel, const std::string& name);
    std::shared_ptr<BaseUI> makeScreen(std::string_view name, const EventArgs& args);
    BaseUI* openDoor(std::string_view name, const EventArgs& args);
    bool existsScreen(std::string_view name) const;
    bool existsPanel(int tag) const;

    bool shows(int tag) const;
    void showPanel(int tag, const EventArgs& args);
    void turnPanel(int tag, const EventArgs& args);
    void popPanel(int tag, const EventArgs& args);
    std::shared_ptr<BaseUI> take(int tag, bool keeps);
    void fit(BaseUI& panel) const;
    void leave(bool slides, std::function<void()> then);
    void goOn();
    void swap(int tag, const EventArgs& args);
    void takeLayerOff();
    void dropPanel();
    void leaveLayer();
    void missPanel();
    void closePopups();
    void tellHome() const;
    Node& back() const;
    Node& front() const;

    Session& session;
    std::weak_ptr<Node> backUiLayer, frontUiLayer;
    float foot = 0;

    std::shared_ptr<Layer> layer;
    std::shared_ptr<BaseUI> curPanel;
    int current = 0, previous = 0;
    bool leaving = false;  // the present panel slides out
    std::function<void()> afterLeaving;
    std::map<int, std::shared_ptr<BaseUI>> kept;
    std::map<int, std::weak_ptr<BaseUI>> popped;  // by its tag, in whichever host

    std::vector<std::weak_ptr<BaseUI>> openScreens;  // in the order in which they came
    std::int64_t backKeyTime = 0;
};
