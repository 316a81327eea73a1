#pragma once

#include <memory>
#include <vector>

#include "shell/session.hpp"

// The program from its start to its end.
class App : public Owner {
public:
    explicit App(Settings settings);

    // Opens the first scene with a new session: at the start, after a sign-out and after an update. The last
    // one ends when its scene has left.
    void startGame();

private:
    void logout();
    void forgetOldSessions();

    Settings settings;
    const SystemClock clock;
    std::vector<std::unique_ptr<Session>> sessions;  // the last one runs; the others wait for their scene
};
