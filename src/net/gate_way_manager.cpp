#include "net/gate_way_manager.hpp"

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

void GateWayManager::onAnswer(const std::string& address, const std::function<void(bool)>& callback) {
    screen.closeBusy();
    // Whatever else the gateway, or somebody in between, may have sent is no place for session keys.
    if (!isServerAddress(address)) {
        screen.showAlert({.text = "Net_1", .confirmed = [callback] { callback(true); }});
        return;
    }
    http.setServerUrl(address);
    callback(false);
}
