#pragma once

#include <exception>

#include "net/error_code.hpp"

// Ends a command: nothing that it changed stays, and the player is told why.
struct Refusal : std::exception {
    explicit Refusal(int errorCode) : errorCode(errorCode) {}
    const char* what() const noexcept override { return "refused by the game's rules"; }

    int errorCode;
};

inline void refuseIf(bool wrong, int errorCode) {
    if (wrong) throw Refusal{errorCode};
}
