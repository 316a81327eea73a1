#pragma once

#include "doors/fight.hpp"
#include "idle/candidate_list.hpp"
#include "net/cmd/furnace.hpp"

// Who could tend the furnace. Whoever is beaten sits down beside it.
class AlchemySlave : public CandidateList {
public:
    explicit AlchemySlave(Session& session)
        : CandidateList(session, {.question = Cmd::GET_SLAVE, .people = &FriendData::slaveData}) {
        on(FightEvent::decided, [this](BattleType type, bool) {
            if (type == BattleType::arrest) removeFromParent();  // back to the furnace
        });
    }

protected:
    void arrest(const Person& person) override {
        Fights::startAgainst(session, BattleType::arrest, person.playerId);
    }
};
