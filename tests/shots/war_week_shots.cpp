#include "guild/war/party_war_main_ui.hpp"
#include "server/parties.hpp"
#include "server/party_life.hpp"
#include "server/party_war.hpp"
#include "shots/shots.hpp"

// An elder of a guild of residents that takes part in the war, at this moment of the week.
static Shot warShot(const char* name, const char* time, std::vector<std::string> taps, int formation = 2,
                    int guild = 10001) {
    return {name,
            [=](Session& session, Scene&) {
                showHome(session, [=](Player& player, World& world) {
                    world.setTime(double(*TimeUtils::parseTime("2015-6-23 12:00:00")));
                    foundResidentParties(world);
                    player.data.level = 62;
                    Party& party = findParty(world, guild);
                    joinParty(world, party, player, partyElder);
                    player.state.member.defend = formation;
                    warNow(world);
                    world.setTime(double(*TimeUtils::parseTime(time)));
                    warNow(world);
                    if (formation != 2) return;
                    PartyMember& other = world.player(party.members.front()).state.member;
                    other.appendage = "npc3";
                    other.appendageLevel = 61;
                });
                session.panels.popUIToRoot<PartyWarMainUI>();
                tap(taps);
            },
            2.5};
}

std::vector<Shot> warWeekShots() {
    const char *signUp = "2015-6-24 10:00:00", *eve = "2015-6-25 14:30:00", *eight = "2015-6-26 14:30:00",
               *final = "2015-6-27 20:02:00", *over = "2015-6-27 21:00:00";
    constexpr int weak = 10032;
    return {
        warShot("war_sign_up", signUp, {}, 0),
        warShot("war_eve", eve, {}),
        warShot("war_final", final, {}),
        warShot("war_over", over, {}),
        warShot("war_schedule", signUp, {"racingBtn"}),
        warShot("war_schedule_later", eight, {"racingBtn"}),
        warShot("war_rewards", over, {"rewardBtn"}),
        warShot("war_formation", signUp, {"matrix_already_btn_2"}),
        warShot("war_formation_free", signUp, {"matrix_defend_btn_1"}, 0),
        warShot("war_selection", eve, {"encounterBtn", "img_area_1"}),
        warShot("war_selection_match", eve, {"encounterBtn", "img_area_1", "li_item"}),
        warShot("war_selection_back", eve, {"encounterBtn", "img_area_1", "li_item", "ratationBtn"}),
        warShot("war_bracket", eve, {"encounterBtn"}),
        warShot("war_bracket_8", eight, {"encounterBtn"}),
        warShot("war_champion", over, {"encounterBtn"}),
        warShot("war_lost", eight, {}, 1, weak),
        warShot("war_lost_rewards", over, {"rewardBtn"}, 1, weak),
        warShot("war_lost_reports", over, {"reportBtn"}, 1, weak),
        warShot("war_reports", over, {"reportBtn"}),
        warShot("war_reports_none", signUp, {"reportBtn"}),
        warShot("war_match", over, {"reportBtn", "item"}),
        warShot("war_match_back", over, {"reportBtn", "item", "btn_check"}),
    };
}
