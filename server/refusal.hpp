#pragma once

#include "net/error_code.hpp"

// Ends a command: nothing that it changed stays, and the player is told why.
struct Refusal {
    int errorCode;
};

inline void refuseIf(bool wrong, int errorCode) {
    if (wrong) throw Refusal{errorCode};
}
