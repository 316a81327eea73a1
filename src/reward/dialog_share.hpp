#pragma once

#include "shell/base_dialog.hpp"
#include "shell/reward.hpp"

// A success that is worth telling friends: the card that they get, and where to send it.
class DialogShare : public BaseDialog {
public:
    // `kind` is a GameConst::Share, `number` the level, the floor or the award of the arena, `won` the pills.
    DialogShare(Session& session, int kind, int number, std::vector<Reward> won);

private:
    struct Feat;
    static const Feat feats[];

    void showThings(const std::vector<Reward>& things);
    void share(int channel);

    const int kind;
    std::string about;  // what the title names: a number or a thing
};
