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
    // `ended` hears of the errors that end the session.
    ErrorProcess(Model& model, NetScreen& screen, std::function<void(int errorCode)> ended)
        : model(model), screen(screen), ended(std::move(ended)) {}

    void processError(int errorCode);

private:
    Model& model;
    NetScreen& screen;
    std::function<void(int errorCode)> ended;
};
