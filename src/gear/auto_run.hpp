#pragma once

#include <functional>

#include "engine/ui/button.hpp"

// Attempts, one at a time: by hand, or by themselves until something is missing or the player has had enough.
// While they go on by themselves, the button that stops them stands in place of the one that begins.
class AutoRun {
public:
    AutoRun(Button& start, Node& stop, std::function<void()> attempt)
        : startButton(start), stopButton(stop), attempt(std::move(attempt)) {}

    // ---- Whether they go on by themselves

    bool runs() const { return running; }
    void begin() { setRuns(true); }
    void stop() { setRuns(false); }
    // The time for the next one.
    void goOn() {
        if (running && !busy) attempt();
    }

    // ---- The present one

    bool isBusy() const { return busy; }
    void setBusy(bool isUnderWay) {
        busy = isUnderWay;
        startButton.setEnabled(!busy);
    }

private:
    void setRuns(bool on) {
        running = on;
        startButton.setVisible(!on);
        stopButton.setVisible(on);
    }

    Button& startButton;
    Node& stopButton;
    const std::function<void()> attempt;
    bool running = false, busy = false;
};
