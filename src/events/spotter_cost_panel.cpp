#include "events/spotter_cost_panel.hpp"

#include "data/spotter_rules.hpp"
#include "events/spotter_manager.hpp"

SpotterCostPanel::SpotterCostPanel(Session& session)
    : BaseDialog(session, "SpotterCostUI", {.closesOutside = false}) {
    onClick("btn_buy", [this] { onBuyClicked(); });
    onClick("btn_close", [this] { close(); });
    closeCallback = [this] {
        if (!isPaid) this->session.model.eventManager.call(Hub::spotter_reset_game);
    };
}

void SpotterCostPanel::onBuyClicked() {
    const auto paid = [this] {
        isPaid = true;
        session.tips.show(session.getText("Spotter_3", SpotterRules::retryGold));
        session.model.eventManager.call(Hub::spotter_start_game);
        close();
    };
    SpotterManager::startFind(session, true, paid, {}, *this);
}
