#include "net/net_manager.hpp"

#include "core/guard.hpp"
#include "core/log.hpp"
#include "core/record_json.hpp"
#include "net/reply_table.hpp"

NetManager::NetManager(Model& model, NetHttpManager& http, Loop& loop, const Clock& device, NetScreen& screen)
    : model(model), http(http), loop(loop), device(device), screen(screen), errors(model, screen, [this] {
          stopBeatHeart();
      }) {}

void NetManager::initNet() {
    http.registerNetBackFunc(
        [this](auto channel, const std::string& text) { onNetMessageHandler(channel, text); });
}

std::string NetManager::envelope(Cmd::Number code, const Json& message, int id) const {
    Json envelope = {{"code", int(code)},
                     {"playerId", model.identity.playerId},
                     {"version", model.identity.version},
                     {"message", message.is_null() ? "" : writeJson(message)},
                     {"eId", id}};
    if (!model.identity.sessionKey.empty()) envelope["sessionKey"] = model.identity.sessionKey;
    return writeJson(envelope);
}

void NetManager::sendMessage(Cmd::Number code, const Json& message, NetRequest request, Life owner) {
    const int id = ++cmdId;
    Log::detail("command {}", int(code));
    const bool busy = !request.unlock;
    silentFailure = request.notWarning;
    pending[id] = {std::move(request), std::move(owner)};
    http.SendHttpRequest(envelope(code, message, id));
    if (busy) screen.showBusy(0);
}

void NetManager::sendMessage(Cmd::Number code, NetRequest request, Life owner) {
    sendMessage(code, Json(), std::move(request), std::move(owner));
}

void NetManager::onNetMessageHandler(NetHttpManager::Channel channel, const std::string& text) {
    switch (channel) {
    case NetHttpManager::ordinary: onMessageHandler(text); break;
    case NetHttpManager::heartbeat: onBeatHeartHandler(text); break;
    case NetHttpManager::chat: onChatBeatHeartHandler(text); break;
    case NetHttpManager::gateway: break;
    }
}

// A failure names no request, so every one that waits has failed.
void NetManager::onFailure() {
    screen.closeBusy();
    const auto failed = std::move(pending);
    pending.clear();
    const bool silent = silentFailure;  // as it was before the callbacks send anew
    for (const auto& [id, entry] : failed)
        if (entry.request.timeOut && !entry.owner.ended()) guarded(entry.request.timeOut);
    screen.requestFailed(false);
    if (silent) return;
    screen.showAlert({.text = "Net_1", .confirmed = [this, life = Life(*this)] {
                          if (!life.ended() && inBattle) screen.exitBattle();
                      }});
}

NetManager::Pending NetManager::take(int id) {
    auto found = pending.extract(id);
    return found ? std::move(found.mapped()) : Pending();
}

void NetManager::onMessageHandler(const std::string& text) {
    if (text == NetHttpManager::failed) return onFailure();
    replyTime = device.now();
    const Life life(*this);
    const Json reply = parseJson(text);
    const int id = readInt(reply, "eId");
    if (const Json& errorCode = member(reply, "errorCode"); !errorCode.is_number()) {
        Log::warn("a reply of {} bytes is none", text.size());
        const Pending entry = take(id);  // whoever it was for need not wait any longer
        if (entry.request.timeOut && !entry.owner.ended()) guarded(entry.request.timeOut);
        screen.requestFailed(false);
    } else if (readInt(errorCode) > 0) {
        Log::detail("refused with error {}", readInt(errorCode));
        processError(readInt(errorCode));
        // Without a callback for this the request goes on waiting: a later failure ends it.
        if (const auto found = pending.find(id); found != pending.end() && found->second.request.refused) {
            const Pending entry = take(id);
            if (!entry.owner.ended()) guarded(entry.request.refused, readInt(errorCode));
        }
    } else {
        onReply(reply, id);
    }
    // What the callbacks sent loses its overlay here, too.
    if (!life.ended()) screen.closeBusy();
}

void NetManager::onReply(const Json& envelope, int id) {
    const int code = readInt(envelope, "code");
    const Json& changes = member(envelope, "sysMessage");
    Log::detail("answer to command {}", code);
    model.identity.sessionKey = readText(envelope, "sessionKey", model.identity.sessionKey);
    if (const double time = readNumber(envelope, "time"); time > 0) model.clock.setServerTime(Seconds(time));
    model.merge(changes, {.items = code != Cmd::SELL_ITEM && code != Cmd::PLAYER_CREATE,
                          .missions = code != Cmd::PLAYER_LOGIN});

    const Pending entry = take(id);
    const Json& text = member(envelope, "message");
    const Json message = text.is_string() ? parseJson(text.get_ref<const std::string&>()) : Json();
    if (entry.request.succ) {
        Reply reply{.message = message, .items = member(changes, "itemJMsgs")};
        if (takeReply(model, code, reply) && !entry.owner.ended()) guarded(entry.request.succ, reply);
    } else if (code == Cmd::FRIEND_FIND_MORE && member(message, "psjm").is_object()) {
        auto player = recordFrom<OtherPlayer>(message["psjm"]);
        player.isFri = readInt(message, "isFri");
        player.type = readInt(message, "type");
        screen.showPlayerCard(player);
    }
}
