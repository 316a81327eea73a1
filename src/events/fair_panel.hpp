#pragma once

#include "shell/base_layer.hpp"

// A panel at the lantern fair, where players are given things. Its backdrop is the fragment "fair".
class FairPanel : public BaseLayer {
public:
    FairPanel(Session& session, const std::string& layout);

protected:
    // From when to when an event of the server runs; empty when it doesn't.
    std::string timeOf(int active) const;

    // Asks for the pack with this gift number. When it has come, the player looks at what it held.
    void claim(int gift, std::function<void()> claimed, std::function<void()> looked = {});
};
