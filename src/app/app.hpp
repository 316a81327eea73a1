#pragma once

#include <memory>
#include <vector>

#include "shell/session.hpp"

// The program from its start to its end.
class App : public Owner {
public:
    explicit App(Settings settings, const Clock& clock = systemClock);

    // Opens the first scene, once the channel's own software runs, where there is one.
    void start();

private:
    // At the start, and again when an update has brought new files.
    void startGame();
    void logout();
    // The sign-in, with a new session.
    void openLogin(bool isLoginOut);
    void forgetOldSessions();

    Settings settings;
    const Clock& clock;
    std::vector<std::unique_ptr<Session>> sessions;  // the last one runs; the others wait for their scene
};
