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

    // The home opens the stage map, of the story or of the bosses, and the arena.
    virtual void showPveScene(int /*type*/ = 1) { session.panels.tellClosedDoor(); }
    virtual void showPvpScene() { session.panels.tellClosedDoor(); }

    void onBackKey() override { session.exitGame(); }

    Session& session;
};

// The running scene, when it is one of the game's.
inline GameScene* gameScene() { return dynamic_cast<GameScene*>(engine().director.runningScene()); }
