#include "fight/seal_requests.hpp"

#include <nlohmann/json.hpp>

#include "data/seal_rules.hpp"
#include "dialog/dialog_ask.hpp"
#include "doors/fight.hpp"
#include "doors/idle.hpp"
#include "net/cmd/seal.hpp"

namespace {

struct SealFight {
    Cmd::Number command;
    const char *won, *lost;  // text keys of how it ended; a new captive needs no words
    int energy = 0;
};
const SealFight capture{Cmd::OCCUPY_FIGHT, nullptr, "occupy_failed", rulesOf(BattleType::seal).energy};
constexpr SealFight resistance{Cmd::OCCUPY_RESIST, "occupy_resist_succeed", "occupy_resist_failed"};
constexpr SealFight rescue{Cmd::OCCUPY_HELP, "occupy_save_succeed", "occupy_save_failed"};

void begin(Session& session, const SealFight& fight, const Json& message, std::function<void()> won,
           const Life& owner) {
    const auto begins = [&session, &fight] {
        if (fight.energy > 0) session.tips.show(session.getText("Exe_7", fight.energy));
    };
    const auto ended = [&session, &fight, owner, won = std::move(won)](bool isWon) {
        if (const char* told = isWon ? fight.won : fight.lost) session.tips.show(session.getText(told));
        if (isWon && won && !owner.ended()) won();
    };
    session.net.sendMessage(fight.command, message,
                            {.succ =
                                 [&session, begins, ended](const Reply& reply) {
                                     Fights::playReport(session, BattleType::seal, reply.message, begins,
                                                        ended);
                                 }},
                            session);
}

}  // namespace

void sealReq(Session& session, const Person& other, int site, std::function<void()> won, const Life& owner) {
    const SealOffer offer = offerSeal(session.model.playerData, other, site, session.tables.language);
    if (!offer.refusal.empty()) return session.tips.show(offer.refusal);
    session.panels.popUIToRoot<DialogAsk>(
        offer.question, [&session, offer, owner, id = other.playerId, won = std::move(won)] {
            begin(session, capture, {{"aimId", id}, {"occupySite", offer.site}}, won, owner);
            session.model.eventManager.call(Hub::seal_select_ui_close);
        });
}

void sealResistReq(Session& session, std::function<void()> won, const Life& owner) {
    begin(session, resistance, {{"aimId", session.model.playerData.playerId}}, std::move(won), owner);
}

void sealSaveReq(Session& session, const Person& sealed, std::function<void()> won, const Life& owner) {
    const std::string& sealer = sealed.occupyPlayerName;
    session.panels.popUIToRoot<DialogAsk>(
        session.getText("occupy_save", sealed.name, sealer, sealed.occupyLevel, sealer, sealed.name),
        [&session, owner, id = sealed.playerId, won = std::move(won)] {
            begin(session, rescue, {{"aimId", id}}, won, owner);
        });
}
