#pragma once

#include "shell/base_dialog.hpp"

// For moderators: silences a player, or bans the account, for some minutes.
class DialogGm : public BaseDialog {
public:
    DialogGm(Session& session, const std::string& otherId);

private:
    enum Penalty { silence = 1, ban };  // each needs at least that right

    void choose(Penalty penalty);
    void punish();

    const std::string otherId;
    Penalty chosen = silence;
    std::optional<double> minutes;  // as last typed
};
