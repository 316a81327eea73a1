#pragma once

#include "data/party_war_rules.hpp"
#include "guild/party_base_ui.hpp"

// The rooms of the guild war, one of which stands open within its hub.
enum class WarRoom { schedule, bracket, rewards, reports, formation };

// The eve of the war: three banners, who stands by them, and whom the guild meets next.
class PartyWarMainUI : public BaseUI {
public:
    explicit PartyWarMainUI(Session& session);

private:
    static constexpr int formations = 3;

    void show(WarRoom room, int formation = 0);
    std::shared_ptr<BaseUI> makeRoom(WarRoom room, int formation);
    void onBanner(int formation);
    void updateTime();
    void updateStatusView();
    void showTitle(const WarStatus& status);
    void showEnemy(int phase);
    void showFormation(int number, bool canChange);
    void showDefender(int number, const PartyMember* first);
    void tellNews();
    void showNews();
    void showMarks();
    void strike();
    void lightFirework();

    OpenRoom openRoom{session};
    WarStatus shown;
    std::array<std::string, formations> shownDefenders;  // by their ids
    int opponent = 0;                                    // the guild that is met next
};
