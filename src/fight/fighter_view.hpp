#pragma once

#include "data/fight/battle_data.hpp"
#include "engine/armature/armature.hpp"
#include "engine/ui/bar.hpp"
#include "shell/session.hpp"

// A fighter on the stage. He stands where the node is. His bars, with the icons of what works on him, lie in
// a layer over all fighters.
class FighterView : public Node {
public:
    using Callback = std::function<void()>;

    FighterView(Session& session, const Fighter& fighter, Vec2 home, Node& barLayer, float size = 1);

    // Plays a movement once and stands again. `blow` runs at its frame event, `ended` at its end; whatever
    // the movement lacks, both run, and in this order.
    void act(const std::string& movement, Callback blow, Callback ended);
    // The effect of animation/skill/ that his blows have: each kind strikes in its own way.
    std::string blow() const;
    // Stops in the middle of a movement: for a blink, or for good.
    void hold(float seconds = 0);

    // Next to somebody, or back to his own place. Away from home he has no bars.
    void leapTo(Vec2 place, Callback arrived);
    void leapHome(Callback arrived);
    bool isAway() const { return position() != home; }

    // A loss stays pale for a moment, then runs after the bar.
    void setHp(double hp);
    double shownHp() const { return hpBar.percent(); }  // in percent
    void setAnger(double anger);
    void showBuffs(const std::vector<FightBuff>& buffs);
    void addBuff(const FightBuff& buff);

    // He is beaten; he vanishes when nobody sees it.
    void fall();
    void vanish();
    void comeBack();
    // He leaves the stage for good.
    void leave();

    // The light of a skill that waits to be used.
    void charge();
    void discharge();

    const int id;
    const int type;
    const int side;
    const int sex;
    const Vec2 home;
    const float size;  // 1 is usual
    bool isDead = false;

private:
    void stand();
    void showFoot(bool shown);
    std::string buffIcon(const FightBuff& buff) const;

    Session& session;
    const double maxHp;
    const NodeRef body, bars;  // as the layouts have them
    Bar& hpBar;
    Bar& hpLostBar;
    Bar& angerBar;
    Node& buffRow;
    Armature& figure;
    std::vector<std::weak_ptr<Armature>> charges;
    std::uint32_t held = 0;  // counts the holds: only the last one lets go
};

// How a fighter looks, with his weapon.
std::shared_ptr<Armature> makeFigure(Session& session, const Fighter& fighter);

// Plays a movement of an effect and tells of its moment, the frame event, and then of its end.
void playOnce(Armature& armature, const std::string& movement, std::function<void()> moment,
              std::function<void()> ended);
