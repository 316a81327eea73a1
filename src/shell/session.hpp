#pragma once

#include <functional>
#include <memory>

#include "config/settings.hpp"
#include "data/model.hpp"
#include "engine/engine.hpp"
#include "guide/guide_manager.hpp"
#include "net/gate_way_manager.hpp"
#include "net/net_manager.hpp"
#include "shell/action_tip.hpp"
#include "shell/alert.hpp"
#include "shell/audio_manager.hpp"
#include "shell/avatar_manager.hpp"
#include "shell/net_loading.hpp"
#include "shell/scene_manager.hpp"
#include "shell/screen_lock.hpp"
#include "shell/tip_notice.hpp"
#include "shell/transition_cloud.hpp"

// All that lives from one sign-in to the next. The login scene begins with a new one, so nothing of the last
// player is left. At a sign-out two exist until the old scene is gone: screens use the one they were given,
// and nobody asks for "the current one".
class Session : public Owner {
public:
    // What the program gives a session.
    struct Program {
        Settings& settings;
        const Screens& screens;
        const Clock& clock;
        std::function<void()> logout = {};   // back to the sign-in, with a new session
        std::function<void()> restart = {};  // from the first scene, with the files of an update
    };

    explicit Session(const Program& program);
    ~Session();

    const Program program;
    Settings& settings;
    const Tables tables;
    Model model;

    // What lies over every screen, and what all of them use.
    ArmatureManager armatures;
    AudioManager audio;
    ActionTip tips;
    Alert alert;
    NetLoading loading;
    TransitionCloud clouds;
    ScreenLock lock;
    TipNotice notices;

    // The road to the server.
    UrlConfig urls;
    NetHttpManager http;
    const std::unique_ptr<NetScreen> road;  // shows what the next two want shown
    NetManager net;
    GateWayManager gateway;
    AvatarManager avatars;

    // The player leaves: nothing is sent or taken any more.
    void signOut();
    // What the back key does: a question is closed, then the open screens are asked in their order; when none
    // takes it, the player is asked whether to leave the game.
    void exitGame();

    // The text of a key, its places filled.
    std::string getText(std::string_view key, const auto&... values) const {
        return tables.language.getText(key, values...);
    }

    SceneManager panels;
    GuideManager guide;

private:
    class RoadScreen;

    void celebrateLevel(int level);
};
