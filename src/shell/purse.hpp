#pragma once

#include "engine/ui/label.hpp"
#include "shell/session.hpp"

// What the player can spend, on the labels of whoever shows it: energy with the time until the next point,
// silver and ingots. A value that changes flashes.
class Purse : public Node {
public:
    struct Labels {
        Label& energy;
        Label& time;
        Label& money;
        Label& gold;
    };
    Purse(Session& session, Labels labels);

    // Shows what the player has now.
    void update();

private:
    // Its flash lies on the field round the label.
    struct Value {
        Label& label;
        Armature& flash;
        std::int64_t shown = -1;
    };

    Value valueOn(Label& label);
    static void show(Value& value, std::int64_t number, const std::string& text);
    std::string energyText() const;
    void showTime();

    Session& session;
    Value energy, money, gold;
    Label& time;
    Seconds shownPassed = -1;  // since the energy began to come back
};
