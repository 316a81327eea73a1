#pragma once

#include "shell/session.hpp"

// Fetches what the server knows about the player, one thing after the other, and opens the game.
class LoadingChain : public Owner {
public:
    // `refused` runs when the server says no, which the player has been told.
    LoadingChain(Session& session, std::function<void()> refused)
        : session(session), refused(std::move(refused)) {}

    void start();

private:
    void request(size_t number);
    void enterGame();

    Session& session;
    const std::function<void()> refused;
};
