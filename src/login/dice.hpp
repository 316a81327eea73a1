#pragma once

#include "shell/session.hpp"

// Makes a button the dice that it shows: a tap throws it, and draws something anew at once.
inline void initDice(Session& session, Node& button, std::function<void()> draw) {
    const auto dice = session.armatures.create(GameConst::DICE_ANIMATION);
    dice->setPosition(button.position());
    dice->setVisible(false);
    button.parent()->add(dice);
    const auto roll = [&button, dice = dice.get()](bool rolls) {
        button.setVisible(!rolls);
        dice->setVisible(rolls);
    };
    dice->onComplete([roll](const std::string&) { roll(false); });
    button.onClick([roll, dice = dice.get(), draw = std::move(draw)] {
        roll(true);
        dice->play("Dice1");
        draw();
    });
}
