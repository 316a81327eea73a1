#include "events/award_cd_key.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/string_utils.hpp"
#include "data/player_rules.hpp"
#include "doors/dialog.hpp"
#include "net/cmd/rewards.hpp"
#include "shell/anim_utils.hpp"
#include "shell/reward.hpp"

using namespace actions;

// The text that says what is wrong; none for what may be a code.
static const char* faultOf(const std::string& code) {
    constexpr size_t length = 12;
    const auto fits = [](char letter) {
        return ('0' <= letter && letter <= '9') || ('A' <= letter && letter <= 'Z') ||
               ('a' <= letter && letter <= 'z');
    };
    return code.empty()                                   ? "Input_1"
           : !std::all_of(code.begin(), code.end(), fits) ? "Input_2"
           : code.size() != length                        ? "Input_3"
                                                          : nullptr;
}

static void shake(Node& node, float way) {
    node.run(sequence(moveBy(0.04f, {way, 0}), moveBy(0.08f, {-2 * way, 0}), moveBy(0.08f, {2 * way, 0}),
                      moveBy(0.04f, {-way, 0})));
}

AwardCDKey::AwardCDKey(Session& session) : FairPanel(session, "Award_CDKey") {
    widget<Label>("tx_info_x").setText(session.getText("CDKey_1"));
    box.onEvent([this](TextField::Event event) {
        if (event == TextField::Event::changed) shake(gift, 3);
    });
    onClick("btn_paste", [this] {
        const std::string copied = StringUtils::trim(engine().bridge->getClipText());
        if (!copied.empty()) box.setText(copied);
    });
    onClick("btn_get", [this] { redeem(); });
    AnimUtils::turn(widget("rays"));
    AnimUtils::showNewAnim(widget("glow"));
}

void AwardCDKey::redeem() {
    box.closeKeyboard();
    if (const char* fault = faultOf(box.text())) {
        shake(box, 8);
        return session.tips.show(session.getText(fault));
    }
    sendMessage(
        Cmd::CDKEY_OPEN, {{"cdkey", box.text()}},
        {.succ = [this](const Reply& reply) { unpack(reply); }, .failed = [this](int) { shake(box, 8); }});
}

void AwardCDKey::unpack(const Reply& reply) {
    AnimUtils::land(gift);
    open(Doors::DialogAward, rewardsOfGift(readInt(reply.message, "giftId"), session), {});
}
