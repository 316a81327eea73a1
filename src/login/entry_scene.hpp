#pragma once

#include <functional>

#include "config/settings.hpp"
#include "engine/scene/director.hpp"

// The picture of the channel that the game comes from. After a second the sign-in follows.
class EntryScene : public Scene {
public:
    // How it gives way.
    static constexpr Fade fade{1, white};

    EntryScene(const Settings& settings, std::function<void()> next);
};
