#pragma once

#include <functional>
#include <string>

#include "data/model.hpp"
#include "net/net_http_manager.hpp"
#include "net/net_screen.hpp"
#include "net/url_config.hpp"

// Asks the gateway of the chosen line which game server serves a player, and points the requests there.
class GateWayManager : public Owner {
public:
    // A lookup is this prefix and the player's id.
    static constexpr const char* lookupPrefix = "1016";

    // With the selector for developers on, an address can be chosen by hand.
    struct Options {
        ServerType type = ServerType::android;
        bool selectVisible = false;
    };

    GateWayManager(Options options, UrlConfig& urls, NetHttpManager& http, Model& model, NetScreen& screen)
        : options(options), urls(urls), http(http), model(model), screen(screen) {}

    // Takes the given address only with the selector on, else the gateway of the line.
    void setGateWayIp(const std::string& address);
    // `callback` gets true when the lookup failed and the player has confirmed that.
    void getGateWay(const std::string& playerId, std::function<void(bool failed)> callback);

private:
    void onAnswer(const std::string& address, const std::function<void(bool)>& callback);

    const Options options;
    UrlConfig& urls;
    NetHttpManager& http;
    Model& model;
    NetScreen& screen;
    std::string gateWayIp;
};
