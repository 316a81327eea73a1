#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/http.hpp"

// Carries the game's texts to the game server and the gateway, until the player leaves.
class NetHttpManager {
public:
    // Each text gets exactly one answer, in any order; none when it got lost or nothing came in time.
    using Answered = std::function<void(const std::optional<std::string>& text)>;

    explicit NetHttpManager(Http& http) : http(http) {}

    void setGateWayUrl(const std::string& address) { gatewayUrl = address; }
    void getGateWay(const std::string& key, Answered answered) {
        send({.address = gatewayUrl, .body = key, .isQuestion = true}, std::move(answered));
    }

    void setServerUrl(const std::string& address) { serverUrl = address; }
    void SendHttpRequest(const std::string& envelope, Answered answered, double maxWait = 30) {
        send({.address = serverUrl, .body = envelope, .maxWait = maxWait}, std::move(answered));
    }

    // Nothing is sent or taken any more.
    void end() { road.reset(); }

private:
    struct Road : Owner {};

    void send(HttpRequest request, Answered answered) {
        if (!road) return;
        http.send(
            std::move(request),
            [answered = std::move(answered)](bool success, const std::string& answer) {
                answered(success ? std::optional(answer) : std::nullopt);
            },
            *road);
    }

    Http& http;
    std::string gatewayUrl;
    std::string serverUrl;
    std::unique_ptr<Road> road = std::make_unique<Road>();
};
