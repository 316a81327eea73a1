#include "guild/war/party_war_scene.hpp"
#include "shots/shots.hpp"
#include "support/war_report.hpp"

// A fight of the guild war, after so many seconds.
static Shot replayShot(const char* name, double seconds, bool weak = false) {
    return {name,
            [=](Session& session, Scene&) {
                showHome(session);
                engine().director.pushScene(make<WarScene>(session, sampleWarReport(5, weak)));
            },
            seconds};
}

std::vector<Shot> partyWarShots() {
    return {
        replayShot("war_replay", 4),
        replayShot("war_change", 3, true),
    };
}
