#include "engine/ui/typewriter.hpp"

#include <utility>

#include "core/utf8.hpp"
#include "engine/engine.hpp"

void Typewriter::startType(Label& label, const std::string& newText, std::function<void()> callback,
                           int framesPerCharacter) {
    stopType();
    target = label.weak_from_this();
    text = newText;
    completeCallback = std::move(callback);
    gap = std::max(framesPerCharacter, 0);
    frames = shown = 0;
    timer = engine().loop.schedule(
        0, [this](double) { step(); }, *this);
}

void Typewriter::stopType() { engine().loop.unschedule(std::exchange(timer, 0)); }

void Typewriter::step() {
    const NodeRef label = target.lock();
    if (!label) return stopType();
    if (frames++ <= gap) return;
    frames = 0;
    if (shown < UTF8::len(text)) return static_cast<Label&>(*label).setText(UTF8::sub(text, 1, ++shown));
    stopType();
    if (const auto callback = std::exchange(completeCallback, nullptr)) callback();
}
