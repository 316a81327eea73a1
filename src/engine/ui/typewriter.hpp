#pragma once

#include "engine/ui/label.hpp"

// Reveals a text character by character. One runs at a time; whoever shows speech keeps one typewriter.
class Typewriter : public Owner {
public:
    // A character each `framesPerCharacter` + 2 frames. The callback follows one step after the last one.
    void startType(Label& label, const std::string& text, std::function<void()> callback,
                   int framesPerCharacter);
    // The label keeps what it shows, and nobody is told.
    void stopType();
    bool isTyping() const { return timer != 0; }

private:
    void step();

    std::weak_ptr<Node> target;
    std::string text;
    std::function<void()> completeCallback;
    int gap = 0, frames = 0, shown = 0;
    Loop::TimerId timer = 0;
};
