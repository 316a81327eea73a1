#pragma once

#include <functional>
#include <string>

#include "data/model.hpp"
#include "net/net_screen.hpp"

// The text of a refusal, as a key of the text table or in words.
std::string errorText(int errorCode);

// What happens when the game server refuses a command: mostly a short tip.
class ErrorProcess {
public:
    // `stopBeats` ends everything that is sent by itself.
    ErrorProcess(Model& model, NetScreen& screen, std::function<void()> stopBeats)
        : model(model), screen(screen), stopBeats(std::move(stopBeats)) {}

    void processError(int errorCode);

private:
    Model& model;
    NetScreen& screen;
    std::function<void()> stopBeats;
};
