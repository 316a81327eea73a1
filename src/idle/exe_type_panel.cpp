#include "idle/exe_type_panel.hpp"

#include <nlohmann/json.hpp>

#include "net/cmd/practice.hpp"
#include "shell/press.hpp"
#include "shell/price.hpp"
#include "shell/reminder.hpp"

ExeTypePanel::ExeTypePanel(Session& session, Person partner, std::string invitation,
                           std::function<void()> started)
    : BaseScroll(session, "ExeTypePanel", {.rod = {34, 536}}),
      partner(std::move(partner)),
      invitation(std::move(invitation)),
      started(std::move(started)) {
    for (const SuckRow* kind : session.tables.suck.all()) {
        Node& card = widget("Button_" + std::to_string(kind->id));
        widget<Label>(card, "txt_hours").setText(std::to_string(kind->time / 3600));
        widget<Label>(card, "txt_cost").setText(std::to_string(std::max(kind->gold, kind->execution)));
        onPress(card, 0.96f, [this, kind] { choose(*kind); });
    }
    onClick("closeBtn", [this] { close(); });
    session.guide.registGuideNode(widget("Button_1"), NodeName::TIME_PRACTICE_BTN);
    session.guide.registGuideNode(widget("Button_2"), NodeName::EIGHT_PRACTICE_BTN);
}

void ExeTypePanel::onOpened() { session.guide.doGuide(); }

void ExeTypePanel::onClosed() {
    if (declined) declined();
}

void ExeTypePanel::choose(const SuckRow& kind) {
    if (!Price(session).energy(kind.execution).gold(kind.gold).ask()) {
        if (kind.gold > 0) removeFromParent();
        return;
    }
    session.guide.showFullMask();
    Json message = {{"type", kind.id}};
    if (!partner.playerId.empty()) message["otherId"] = partner.playerId;
    if (!invitation.empty()) message["id"] = invitation;
    sendMessage(Cmd::EXERCISE_START, message, {.succ = [this, &kind](const Reply& reply) {
                    begin(kind, readInt(reply.message, "execution"), readInt(reply.message, "gold"));
                }});
}

void ExeTypePanel::begin(const SuckRow& kind, int energy, int gold) {
    session.tips.show((energy > 0 ? session.getText("Exe_7", energy) : "") +
                      (gold > 0 ? session.getText("Exe_8", gold) : ""));
    if (started) started();
    // Else the home knows by now.
    if (session.guide.inGuide()) session.model.events.post(ModelEvent::PRACTICE_STATE_CHANGE);
    Reminder::set(session, Reminder::practice, kind.time);
    removeFromParent();
    session.guide.doGuide();
}
