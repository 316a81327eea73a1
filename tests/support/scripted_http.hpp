#pragma once

#include <deque>
#include <functional>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "core/http.hpp"
#include "core/json.hpp"

// A transport that does what the test says: requests wait in `waiting` until they are answered, in any order,
// or lost. With a server it answers at once, unless told to hold, lose or refuse. Answers arrive with the
// loop's next delivery.
class ScriptedHttp : public Http {
public:
    struct Request {
        HttpRequest sent;
        Callback callback;
        Life life;

        Json envelope() const { return parseJson(sent.body); }
        int command() const { return readInt(envelope(), "code"); }
        Json fields() const { return parseJson(readText(envelope(), "message")); }
    };
    // What a server answers to an address and a body; nothing when it cannot be reached.
    using Server =
        std::function<std::optional<std::string>(const std::string& address, const std::string& body)>;

    explicit ScriptedHttp(Loop& loop, Server server = {}) : server(std::move(server)), loop(loop) {}

    void send(HttpRequest request, Callback callback, Life life) override {
        waiting.push_back({std::move(request), std::move(callback), std::move(life)});
        if (!server || hold) return;
        if (const int errorCode = std::exchange(refuseNext, 0))
            refuse(errorCode, waiting.size() - 1);
        else
            let(waiting.size() - 1);
    }

    // Ends one of the waiting requests, the oldest first unless told which.
    void answer(const std::string& text, size_t which = 0) { end(which, text); }
    void fail(size_t which = 0) { end(which, std::nullopt); }
    void refuse(int errorCode, size_t which = 0) { reply({{"errorCode", errorCode}}, which); }
    // The game server's reply to a command: what is given replaces the fields of an ordinary one.
    void reply(const Json& parts, size_t which = 0) {
        const Json asked = waiting.at(which).envelope();
        Json envelope = {{"errorCode", 0}, {"code", asked["code"]}, {"eId", asked["eId"]}, {"message", "{}"}};
        envelope.update(parts);
        end(which, envelope.dump());
    }
    // The server does what is asked; its answer waits for the test to deliver it, or not.
    std::optional<std::string> ask(size_t which = 0) {
        const HttpRequest& sent = waiting.at(which).sent;
        return server(sent.address, sent.body);
    }
    void let(size_t which = 0) { end(which, ask(which)); }

    std::deque<Request> waiting;
    bool hold = false;   // new requests wait although there is a server
    int refuseNext = 0;  // the error number for the next request
    Server server;

private:
    void end(size_t which, std::optional<std::string> text) {
        Request request = std::move(waiting.at(which));
        waiting.erase(waiting.begin() + std::ptrdiff_t(which));
        loop.answer(
            [callback = std::move(request.callback), text] { callback(text.has_value(), text.value_or("")); },
            std::move(request.life));
    }

    Loop& loop;
};
