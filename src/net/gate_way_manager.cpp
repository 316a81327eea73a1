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
    if (!gateWayIp.empty() && (gateWayIp == urls.TORMEL_ADRESS || gateWayIp == urls.OSKA_ADRESS)) {
        http.setServerUrl(gateWayIp);
        callback(false);
        return;
    }
    screen.showBusy(1);
    http.setGateWayUrl(gateWayIp);
    http.getGateWay(lookupPrefix + playerId, [this, life = Life(*this), callback = std::move(callback)](
                                                 const std::optional<std::string>& address) {
        if (!life.ended()) onAnswer(address.value_or(""), callback);
    });
}

// Whatever else the gateway, or somebody in between, may have sent is no place for session keys.
static bool isServerAddress(const std::string& text) {
    return isAllowedAddress(text) && text.size() < 256 && text.find("//") + 2 < text.size() &&
           std::all_of(text.begin(), text.end(), [](unsigned char c) { return c > ' ' && c < 0x7f; });
}

void GateWayManager::onAnswer(const std::string& address, const std::function<void(bool)>& callback) {
    screen.closeBusy();
    if (!isServerAddress(address)) {
        screen.showAlert({.text = "Net_1", .confirmed = [callback] { callback(true); }});
        return;
    }
    http.setServerUrl(address);
    callback(false);
}
