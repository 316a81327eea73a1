#pragma once

#include "core/join.hpp"
#include "fight/fight_stage.hpp"

// Plays a fight on a stage, turn after turn, to its end: one that is worked out here as well as one that the
// server has sent.
//
// A turn is a chain of steps. Whatever runs beside the chain, such as an effect or somebody who falls, is a
// part of the turn, and the next one begins when all parts have ended. What is missing is passed over, so a
// fight always ends. Nothing goes on when the stage has gone. A long fight is told quicker and quicker.
class FightPlayer : public Owner {
public:
    using Callback = std::function<void()>;

    // Seconds to look and to think: before the first turn, and before each.
    struct Pace {
        float opening = 0;
        float turn = 0;
    };
    struct Listener {
        std::function<void(double anger)> anger;  // of the own player
        Callback ended;
    };

    FightPlayer(Session& session, FightStage& stage, Fight& fight, Pace pace, Listener listener);

    void start();
    // After the present turn comes the end.
    void skip() { skips = true; }
    // What bursts from the enemy whose fall decides the fight.
    void setDrops(std::vector<FightDrop> things) { drops = std::move(things); }

    // The own player has chosen a skill. Its light flies to him from this point as soon as he doesn't act,
    // and his next turn waits for it. `leaves` runs when it sets out.
    void charge(Vec2 from, Callback leaves);

private:
    using Part = Join::Part;

    bool isOwnPlayer(const FighterView& fighter) const;
    bool isPlayerSkill() const;
    std::string skillName(int skill, bool ofPlayer) const;
    std::string effectOf(const FightTarget& record) const;

    void playTurn(float wait = 0);
    bool showEffects();
    void begin(FighterView& actor, const Part& turn);
    void nameSkill(FighterView& actor, const Part& turn);
    void approach(FighterView& actor, const Part& turn);
    void strike(FighterView& actor, int number, const Part& turn);
    void throwSphere(FighterView& actor, const Part& turn);
    void land(FighterView& actor, int number, const Part& turn);
    void hit(FighterView& actor, FighterView& target, const FightTarget& record, const Part& turn);
    void strikeBack(FighterView& actor, const FightTarget& record);
    void endHit(FighterView& target, const FightTarget& record, const Part& turn);
    void relive(FighterView& fighter, const FightTarget& record, const Part& turn);
    void fall(FighterView& fighter, const Part& turn);
    void endTurn();
    void showEnd();
    void settle(Callback then);
    void tellAnger(const FighterView& fighter, double anger);
    void flyCharge();

    Session& session;
    FightStage& stage;
    Fight& fight;
    const Pace pace;
    const Listener listener;

    int turns = 0;                  // until now
    FightAttack attack;             // the turn that is played
    FighterView* acting = nullptr;  // whose it is
    std::vector<FightDrop> drops;
    bool skips = false;

    // The skill that the own player has chosen, until its light has reached him.
    struct Charge {
        Vec2 from;
        Callback leaves;
        bool flies = false;
        Callback turn = {};  // that waits for it
    };
    std::optional<Charge> charging;
};
