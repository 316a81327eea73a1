#include "guild/war/party_war_defender.hpp"

#include "data/fight/fighters.hpp"
#include "fight/fighter_view.hpp"

std::shared_ptr<Armature> makeDefender(Session& session, const PartyMember& member) {
    const PlayerData& self = session.model.playerData;
    BattlePlayer look{.img = member.img, .sex = member.sex, .armLevel = member.level / 3};
    if (member.id == self.playerId) {
        look.dressId = self.dressId;
        look.armLevel = self.armLevel;
    }
    Fighter fighter{.side = ENEMY_SIDE};
    takeLook(fighter, look, session.tables);
    auto figure = makeFigure(session, fighter);
    figure->play("idle");
    return figure;
}
