#pragma once

#include <functional>
#include <string>

#include "core/event_manager.hpp"
#include "core/json.hpp"
#include "data/fight/battle_type.hpp"

class Price;
class Session;

namespace Hub {

// A fight that is only watched begins and ends over the screen that asked for it.
inline constexpr HubEvent<> auto_fight_begin{"auto_fight_begin"};
inline constexpr HubEvent<> auto_fight_end{"auto_fight_end"};

}  // namespace Hub

namespace FightEvent {

// A fight that the player leads has a winner: whether it is he.
inline constexpr Event<BattleType, bool> decided{"fight_decided"};

}  // namespace FightEvent

// How other features let the player fight. A fight lies over the screen that asked for it and leads back to
// it.
namespace Fights {

// One fight after another: the next takes the place of the last.
enum class Place { above, instead };

// What a stage of the tower, of the story or the bosses, asks of the player.
Price price(Session& session, BattleType type, int stage);

// A stage of the tower. Tells the player when he cannot pay.
void startStory(Session& session, int stage, Place place = Place::above);
void startBoss(Session& session, int stage, Place place = Place::above);
// Arena, arrest, challenge or the robbery of pills. An arrest needs a free seat at the furnace.
void startAgainst(Session& session, BattleType type, const std::string& playerId);
void startFestival(Session& session, int monster);
// The one that new players watch, over the opening film.
void startGuide(Session& session);

// Shows a fight that the server has worked out: the answer of the command that began it. `begins` runs when
// it is to be seen, `ended` when the screen below is back.
void playReport(Session& session, BattleType type, const Json& reply, std::function<void()> begins = {},
                std::function<void(bool isWon)> ended = {});

}  // namespace Fights
