#pragma once

#include <functional>
#include <string>

#include "core/http.hpp"

// Carries the game's texts to the game server and the gateway. Each send gives exactly one answer, on its
// channel, to whoever is registered when it arrives. Answers come in any order.
class NetHttpManager : public Owner {
public:
    enum Channel { ordinary = 1, heartbeat = 2, gateway = 3, chat = 4 };
    // What arrives when a request failed or nothing came in time. It does not tell which request.
    static constexpr const char* failed = "-1";
    using Handler = std::function<void(Channel channel, const std::string& text)>;

    explicit NetHttpManager(Http& http) : http(http) {}

    void setMaxWaitTime(double seconds) { maxWait = seconds; }
    // Replaces the handler before.
    void registerNetBackFunc(Handler callback) { handler = std::move(callback); }

    void setGateWayUrl(const std::string& address) { gatewayUrl = address; }
    void getGateWay(const std::string& key) { send(gateway, gatewayUrl, key); }

    void setServerUrl(const std::string& address) { serverUrl = address; }
    void SendHttpRequest(const std::string& envelope) { send(ordinary, serverUrl, envelope); }
    void SendBeatHeart(const std::string& envelope) { send(heartbeat, serverUrl, envelope); }
    void sendChatBeatHeart(const std::string& envelope) { send(chat, serverUrl, envelope); }

private:
    void send(Channel channel, const std::string& address, const std::string& text) {
        http.send(
            {.address = address, .body = text, .maxWait = maxWait},
            [this, channel](bool success, const std::string& answer) {
                const Handler current = handler;  // it may be replaced while it runs
                if (current) current(channel, success ? answer : failed);
            },
            *this);
    }

    Http& http;
    Handler handler;
    std::string gatewayUrl;
    std::string serverUrl;
    double maxWait = 30;
};
