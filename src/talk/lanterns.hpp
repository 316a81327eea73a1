#pragma once

#include "shell/session.hpp"

// Sky lanterns rise over the lake behind all talking, for ever. `middle` is that of its picture.
inline void raiseLanterns(Session& session, Node& middle) {
    constexpr GameConst::Animation lanterns{"animation/ui/Chat_Lanterns.csb"};
    middle.add(session.armatures.create(lanterns)).play("play1");
}
