#include "net/gate_way_manager.hpp"

#include <algorithm>

void GateWayManager::setGateWayIp(const std::string& address) {
    gateWayIp = options.selectVisible ? address : urls.getGateway(options.type);
}

void GateWayManager::getGateWay(const std::string& playerId, std::function<void(bool)> callback) {
    if (playerId.empty()) {
        model.events.post(ModelEvent::actionTip, model.getText("Player_1"));
        return;
    }
    callFunc = std::move(callback);
    if (!gateWayIp.empty() && (gateWayIp == urls.TORMEL_ADRESS || gateWayIp == urls.OSKA_ADRESS)) {
        http.setServerUrl(gateWayIp);
        callFunc(false);
        return;
    }
    screen.showBusy(1);
    http.registerNetBackFunc(
        [this](auto channel, const std::string& text) { onNetMessageHandler(channel, text); });
    http.setGateWayUrl(gateWayIp);
    http.getGateWay(lookupPrefix + playerId);
}

// Whatever else the gateway, or somebody in between, may have sent is no place for session keys.
static bool isServerAddress(const std::string& text) {
    return isAllowedAddress(text) && text.size() < 256 && text.find("//") + 2 < text.size() &&
           std::all_of(text.begin(), text.end(), [](unsigned char c) { return c > ' ' && c < 0x7f; });
}

void GateWayManager::onNetMessageHandler(NetHttpManager::Channel channel, const std::string& text) {
    // The lookup hears one answer, whichever it is; then the sign-in listens again.
    model.eventManager.call(Hub::registerLoginNetHandler);
    if (channel != NetHttpManager::ordinary && channel != NetHttpManager::gateway) return;
    screen.closeBusy();
    if (channel == NetHttpManager::ordinary) return;
    const std::function<void(bool)> callback = callFunc;
    if (!isServerAddress(text)) {
        screen.showAlert({.text = "Net_1", .confirmed = [callback] { callback(true); }});
        return;
    }
    http.setServerUrl(text);
    callback(false);
}
