#include "gear/quenching.hpp"

#include <fmt/format.h>

#include <cmath>
#include <nlohmann/json.hpp>

#include "config/config_equipment.hpp"
#include "config/config_item.hpp"
#include "data/forge_rules.hpp"
#include "doors/role.hpp"
#include "net/cmd/items.hpp"
#include "shell/anim_utils.hpp"
#include "shell/cells.hpp"
#include "shell/colors.hpp"

using namespace actions;

constexpr float halfWay = 500, slideTime = 0.2f;

Quenching::Quenching(Session& session) : BaseUI(session, "Role_Quenching") {
    AnimUtils::turn(widget("iv_rays"));
    weapon.run(forever(sequence(moveBy(1, {0, 10}), moveBy(1, {0, -10}))));
    const auto glow = session.armatures.create(GameConst::BTN_SCROLL_EFFECT);
    widget("fx_button").add(glow);
    glow->play("Animation1");
    for (int i = 0; i < int(ghosts.size()); ++i)
        ghosts[size_t(i)]->onClick([this, i] {
            if (flying.expired()) choose(i);
        });
    onClick("btn_start", [this] { start(); });
    onClick("btn_stop", [this] { stop(); });
    widget<CheckBox>("cb_auto").onChange([this](bool selected) {
        if (!selected) stop();
    });
}

void Quenching::setParams(int quality) {
    // Green and blue spirits are one kind here, violet and better ones another.
    chosen = quality <= 1 ? 0 : quality <= 3 ? 1 : 2;
}

void Quenching::onEnter() {
    BaseUI::onEnter();
    stop();
    update();
    choose(chosen);
    for (const auto& [half, way] : {std::pair(&left, -halfWay), std::pair(&right, halfWay)}) {
        half->stopActions();
        half->setPosition(half->position() + Vec2{way, 0});
        half->run(moveBy(slideTime, {-way, 0}));
    }
}

// The panel is kept: what was under way doesn't go on when it comes back.
void Quenching::onExit() {
    stop();
    if (const NodeRef node = flying.lock()) node->removeFromParent();
    flying.reset();
}

bool Quenching::goBack() {
    left.run(moveBy(slideTime, {-halfWay, 0}));
    right.run(sequence(moveBy(slideTime, {halfWay, 0}), call([this] {
                           left.setPosition(left.position() + Vec2{halfWay, 0});
                           right.setPosition(right.position() - Vec2{halfWay, 0});
                           session.panels.goBackTo(Doors::RolePanel, 1);
                       })));
    return true;
}

const ArmRow& Quenching::level() const {
    static const ArmRow none;
    const ArmRow* row = session.tables.arm.getVarByLevel(session.model.playerData.armLevel);
    return row ? *row : none;
}

const Spirit& Quenching::spirit() const { return spirits[size_t(chosen)]; }

int Quenching::spiritItem() const { return spirit().item(session.model.playerData.isMale()); }

// ---- What is seen

void Quenching::update() {
    const PlayerData& player = session.model.playerData;
    const ArmRow& row = level();
    const std::string before = std::exchange(stage, player.isMale() ? row.m_iron : row.f_iron);
    if (!before.empty() && before != stage) {
        Armature& rise =
            widget("fx_weapon").add(session.armatures.create(GameConst::QUENCHING_LEVEL_UP_ANIMATION));
        ArmatureManager::playAndRemove(rise, "shengjie");
    }
    weapon.setPicture(stage.empty() ? "" : "prop/" + stage + "_d.png");
    Label& name = widget<Label>("tx_arm_name");
    name.setText(player.isMale() ? row.m_name : row.f_name);
    name.setTextColor(getItemColor(row.quality));
    widget<Label>("al_lv").setText(std::to_string(player.armLevel));
    widget<Label>("tx_up").setText(std::to_string(row.attack));
    widget<Label>("tx_atk").setText(std::to_string(player.armGrow));
    widget<Label>("tx_now_exp").setText(fmt::format("{}/{}", player.armExp, row.exp));
    widget<Bar>("bar").setPercent(100. * player.armExp / std::max(row.exp, 1));
    for (size_t i = 0; i < ghosts.size(); ++i) {
        const int item = spirits[i].item(player.isMale());
        showItem(session, *ghosts[i], item);
        widget<Label>(*ghosts[i], "txt_count").setText(std::to_string(session.model.bag.getItemCount(item)));
    }
    showInfo();
}

void Quenching::choose(int index) {
    chosen = index;
    for (int i = 0; i < int(ghosts.size()); ++i) widget(*ghosts[size_t(i)], "chosen").setVisible(i == chosen);
    Node& arrow = widget("iv_arrow");
    const Node& ghost = *ghosts[size_t(chosen)];
    arrow.setPosition(ghost.position().x + ghost.size().width / 2, arrow.position().y);
    showInfo();
}

void Quenching::showInfo() {
    const PlayerData& player = session.model.playerData;
    const ArmRow& row = level();
    const int usual = row.*spirit().exp;
    const ItemRow* item = session.tables.item.getVarById(spiritItem());
    widget<Label>("tx_item_name").setText(item ? item->name : "");
    widget<Label>("tx_will_exp").setText(fmt::format("{} ~ {}", usual * 3 / 4, usual * 5 / 4));
    widget<Label>("tx_money").setText(std::to_string(row.money));
    const int chance = getGrowChance(spirit(), player, session.tables.wash);
    widget<Label>("tx_will_up").setText(session.getText("Quenching_4", chance));
    widget<Label>("tx_old_up").setText(session.getText("Quenching_3", spirit().chance));
    widget<Label>("bl_vip_up").setText(fmt::format("+{}%", player.vlv));
    if (player.isVIP())
        widget<Image>("iv_vip").setPicture(fmt::format("ui/ui_res/vip_dengji_{}_img.png", player.vlv));
    for (const char* part : {"ly_vip", "tx_old_up", "iv_auto_yes", "cb_auto"})
        widget(part).setVisible(player.isVIP());
    for (const char* part : {"iv_vip_no", "iv_auto_no"}) widget(part).setVisible(!player.isVIP());
}

// ---- Quenching

void Quenching::start() {
    if (!flying.expired()) return;
    const PlayerData& player = session.model.playerData;
    runs = player.isVIP() && widget<CheckBox>("cb_auto").isSelected();
    widget("btn_start").setVisible(!runs);
    widget("btn_stop").setVisible(runs);
    quench();
}

void Quenching::stop() {
    runs = false;
    widget("btn_start").setVisible(true);
    widget("btn_stop").setVisible(false);
}

void Quenching::quench() {
    const Item* stack = session.model.bag.getItemByItemId(spiritItem());
    if (session.model.playerData.money < level().money) {
        stop();
        return session.panels.showLackPanel(GameConst::LEACK_TYPE_MONEY);
    }
    if (!stack) {
        stop();
        constexpr int blue = 1;  // the one that is sold there
        return session.panels.showLackPanel(GameConst::LEACK_TYPE_CUILIAN, [this, life = Life(visit())] {
            if (life.ended()) return;
            update();
            choose(blue);
        });
    }
    const auto done = [this](const Reply& reply) {
        fly(readInt(reply.message, "addExp"), readInt(reply.message, "addGrow"));
    };
    session.net.sendMessage(Cmd::IMPROVE, {{"id", stack->id}},
                            {.succ = done, .failed = [this](int) { stop(); }}, visit());
}

// The spirit rises from its place and dives into the weapon, the better ones more slowly.
void Quenching::fly(int exp, int grow) {
    Node& from = *ghosts[size_t(chosen)];
    Armature& burst = from.add(session.armatures.create(GameConst::QUENCHING_ITEM_ANIMATION), 1);
    burst.setPosition(from.size().width / 2, from.size().height / 2);
    ArmatureManager::playAndRemove(burst, "Animation");

    const ItemRow* item = session.tables.item.getVarById(spiritItem());
    const auto spirit = make<Image>(item ? "drop/" + item->pic + ".png" : "");
    const auto middle = [&](const Node& node) {
        return root->toNode(node.toWorld({node.size().width / 2, node.size().height / 2}));
    };
    spirit->setPosition(middle(from));
    root->add(spirit, 1);
    flying = spirit;
    const float time = 0.35f + 0.05f * float(chosen);
    spirit->run(sequence(parallel(scaleTo(0.1f, 1.3f), moveBy(0.1f, {0, 10}).ease(Ease::backOut)),
                         parallel(scaleTo(time, 0.4f), moveTo(time, middle(weapon)).ease(Ease::quarticOut)),
                         fadeOut(0.2f), call([this, exp, grow] { arrive(exp, grow); }), removeSelf()));
}

void Quenching::arrive(int exp, int grow) {
    flying.reset();
    const std::string& now = session.model.playerData.isMale() ? level().m_iron : level().f_iron;
    if (stage == now) {
        Armature& flash = widget("fx_weapon").add(session.armatures.create(GameConst::QUENCHING_ANIMATION));
        ArmatureManager::playAndRemove(flash, "cuilian");
    }
    update();
    session.tips.show(grow > 0 ? session.getText("Quenching_1", exp, grow)
                               : session.getText("Quenching_2", exp));
    AnimUtils::hop(widget(grow > 0 ? "tx_atk" : "tx_now_exp"));
    if (runs) quench();
}
