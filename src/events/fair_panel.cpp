#include "events/fair_panel.hpp"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "doors/dialog.hpp"
#include "net/cmd/rewards.hpp"
#include "shell/reward.hpp"

using namespace actions;

FairPanel::FairPanel(Session& session, const std::string& layout) : BaseLayer(session, layout) {
    // The lady breathes, a lantern sways, now and then a firework opens.
    if (Node* lady = find("host"))
        lady->run(forever(sequence(scaleTo(1.8f, 1, 1.008f), scaleTo(1.8f, 1, 1))));
    if (Node* lamp = find("lamp")) lamp->run(forever(sequence(rotateTo(1.6f, 6), rotateTo(1.6f, -6))));
    Node& firework = widget(*this, "firework");
    const auto light = [&firework] {
        firework.setVisible(true);
        firework.setScale(0.1f);
        firework.setOpacity(255);
    };
    firework.run(
        forever(sequence(delay(5), call(light), scaleTo(0.5f, 1).ease(Ease::sineOut), fadeOut(0.6f))));
}

std::string FairPanel::timeOf(int active) const {
    const ActiveEntry* entry = session.model.active.getServerActiveByType(active);
    if (!entry) return {};
    const auto text = [this](Seconds time) {
        const TimeUtils::Date date = TimeUtils::dateOf(time);
        return session.getText("Time_14", fmt::format("{:02}", date.month), fmt::format("{:02}", date.day));
    };
    return session.getText("Event_9", text(entry->startTime), text(entry->endTime));
}

void FairPanel::claim(int gift, std::function<void()> claimed, std::function<void()> looked) {
    const auto came = [this, gift, claimed = std::move(claimed), looked = std::move(looked)](const Reply&) {
        if (claimed) claimed();
        open(Doors::DialogAward, rewardsOfGift(gift, session), looked);
    };
    sendMessage(Cmd::REWARD_OPEN, {{"type", gift}}, {.succ = came});
}
