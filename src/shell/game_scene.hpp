#pragma once

#include "shell/session.hpp"

// A scene of the game: it knows its session, and the back key works on it.
class GameScene : public Scene {
public:
    explicit GameScene(Session& session) : session(session) {}

    // The home swaps the big button in its bar: while a panel lies over it, that button leads back.
    virtual void setFightBtn() {}  // a panel opened
    virtual void setBackBtn() {}   // none is left

    // A fight ends without a winner, as when the session is over.
    virtual void exitBattle() {}

    void onBackKey() override { session.exitGame(); }

    Session& session;
};
