#include "rise/state_stack.hpp"

#include "shell/colors.hpp"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "net/cmd/cultivation.hpp"

using namespace actions;

static constexpr GameConst::Animation pill{"animation/ui/medLight/medLight.csb"},
    beam{"animation/ui/guang/guang.csb"}, flare{"animation/ui/ballLight/ballLight.csb"};

StateStack::StateStack(Session& session) : WayTab(session, "state") {
    upgradeBtn.onClick([this] { upgrade(); });
    float time = 5;
    for (Node* cloud : widgets("cloud", 2)) {
        cloud->run(forever(sequence(moveBy(time, {8, 0}), moveBy(time, {-8, 0}))));
        time += 1.5f;
    }
}

// ---- What is seen

void StateStack::update() {
    WayTab::update();
    showPearls();
    const RealmRow* row = session.tables.realm.getVarById(chosen);
    if (!row) return;
    const bool isNext = chosen == opened() + 1;
    const int percent = chosen <= opened() ? 100 : isNext ? session.model.playerData.realmValue : 0;
    showTip(row->name, percent, gainsOf(session, *row));
    showNeeds(*row);
    upgradeBtn.setEnabled(isNext);
    glow.setVisible(isNext && conditions(*row).isMet());
}

void StateStack::showPearls() {
    for (int i = 1; i <= points; ++i) {
        const char* large = i == points ? "5" : "";
        const auto picture = [&](const char* light) {
            return fmt::format("ui/ui_res/juese_jingjie_{}qiu{}_img.png", light, large);
        };
        static_cast<Button&>(point(i)).setPictures(picture(i <= opened() ? "liang" : "hui"));
        // The next one fills with light from below.
        auto& fill = widget<Bar>(point(i), "fill");
        fill.setVisible(i == opened() + 1);
        fill.setPicture(picture("liang"));
        constexpr double foot = 16, height = 0.68;  // of the pearl within its picture
        fill.setPercent(foot + height * session.model.playerData.realmValue);
        if (i < points) widget(fmt::format("line{}", i)).setOpacity(i <= opened() ? 255 : 90);
    }
}

void StateStack::showNeeds(const RealmRow& row) {
    const PlayerData& player = session.model.playerData;
    constexpr Color cyan{0, 255, 255};
    const auto show = [this](const char* label, const std::string& text, Color color) {
        widget<Label>(label).setText(text);
        widget<Label>(label).setTextColor(color);
    };
    const int pills = session.model.bag.getItemCount(row.item);
    const PulseRow* pulse = session.tables.pulse.getVarById(row.pulse);
    show("stateNeedLevel", fmt::format("Lv.{}", row.level), player.level < row.level ? onLacquer.bad : white);
    show("stateNeedJingmai", pulse ? pulse->name : "", player.pulseId < row.pulse ? onLacquer.bad : cyan);
    show("needPropNum1", std::to_string(pills), onLacquer.of(pills >= row.count));
    show("needPropNum2", fmt::format("/{}", row.count), white);
}

// ---- What the player does

Price StateStack::conditions(const RealmRow& row) const {
    const PlayerData& player = session.model.playerData;
    return Price(session)
        .condition(player.level >= row.level,
                   [](Session& session) { session.tips.show(session.getText("Role_20")); })
        .condition(player.pulseId >= row.pulse, [step = row.pulse](Session& session) {
            const PulseRow* pulse = session.tables.pulse.getVarById(step);
            session.tips.show(session.getText("Role_26", pulse ? pulse->name : ""));
        });
}

void StateStack::upgrade() {
    const RealmRow* row = session.tables.realm.getVarById(opened() + 1);
    if (!row) return;
    const bool hasPill = session.model.bag.haveEnoughItem(row->item, row->count);
    if (!conditions(*row).stock(hasPill, GameConst::LEACK_TYPE_REALM).ask()) return;
    upgradeBtn.setEnabled(false);
    glow.setVisible(false);
    const auto taken = [this, row, before = session.model.playerData.realmValue](const Reply& reply) {
        playRise(row->id, [this, row, before, progress = readInt(reply.message, "realmValue")] {
            choose(next());
            if (chosen == row->id) countFrom(before);
            session.tips.show(session.getText("Role_25") + std::to_string(progress));
        });
    };
    // After a refusal the player chooses a pearl again.
    sendMessage(Cmd::REALM_ADD, {.succ = whileShown(*this, taken)});
}

// The pill glows, its light rises to the pearl, and that flares up.
void StateStack::playRise(int realm, std::function<void()> then) {
    const auto placeOf = [this](const Node& node) {
        return root->toNode(node.parent()->toWorld(node.position()));
    };
    const Vec2 from = placeOf(widget("pill"));
    play(pill, "Animation", *root, from, [this, from, realm, placeOf, then = std::move(then)] {
        const Vec2 to = placeOf(point(realm));
        constexpr float length = 230;
        playRay(beam, "Animation", length, *root, from, to, [this, realm, then] {
            Node& cloud = widget(fmt::format("seat{}", realm));
            cloud.run(sequence(moveBy(0.1f, {0, -6}), moveBy(0.3f, {0, 6})));
            play(flare, "Animation", map, point(realm).position(), then);
        });
    });
}
