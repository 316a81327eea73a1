#include "home/fam_ui.hpp"

#include "config/config_idle.hpp"
#include "data/mine_rules.hpp"
#include "doors/gear.hpp"
#include "doors/guild.hpp"
#include "doors/home.hpp"
#include "doors/idle.hpp"
#include "doors/market.hpp"
#include "shell/waiting.hpp"

FamUI::FamUI(Session& session)
    : BaseUI(session, "fam"), miningDot(widget("btn_mining").add(make<RedDot>(Vec2{176, 172}))) {
    using namespace ButtonConfig;
    const struct {
        const char* button;
        std::optional<Feature> feature;  // open from its level on
        std::function<void()> enter;
    } buildings[] = {
        {"btn_martial", MENPAI, [this] { enterGuild(); }},
        {"btn_forge", {}, [&session] { session.panels.popPanel(Doors::EquipMake); }},
        {"btn_market", JISHI, [this] { popUI(Doors::TradePanel); }},
        {"btn_marry", {}, [&session] { session.tips.show(session.getText("not_open")); }},
        {"btn_mining", KUANGDONG, [this] { open(Doors::MiningUI, miningTargetIndex.value_or(1)); }},
        {"btn_rob", LUEDUO, [this] { popUI(Doors::RobUI); }},
    };
    for (const auto& building : buildings) {
        Node& button = widget(building.button);
        button.onTouch([&session, &light = widget(button, "light"), feature = building.feature,
                        enter = building.enter](Node&, Touch phase) {
            light.setVisible(phase == Touch::began || phase == Touch::moved);
            if (phase == Touch::ended && (!feature || session.model.buttonOpen(*feature))) enter();
        });
    }
    onClick("btn_back", [this] { close(); });
    on(Hub::farm_close, [this] { close(); });
    updateFamState();
    every(1, [this] { updateFamState(); });
}

void FamUI::setSize(Size size) {
    BaseUI::setSize(size);
    Node& map = widget("map");
    map.setScale(std::min(1.f, size.height / map.size().height));
}

void FamUI::enterGuild() {
    if (session.model.playerData.isInParty())
        open(Doors::PartyMainUI);
    else
        session.panels.popPanel(Doors::PartyJoinUI);
}

void FamUI::updateFamState() {
    const Model& model = session.model;
    miningTargetIndex = haveMineralFinished(model.playerData, model.tables.coal, model.now());
    miningDot.show(Waiting::minerals(session));
}
