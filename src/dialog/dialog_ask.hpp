#pragma once

#include "shell/base_dialog.hpp"

// A question before something that can't be undone or costs something. The answers run when it has closed; a
// tap beside it, or the back key, is no answer.
class DialogAsk : public BaseDialog {
public:
    // `text` is a key of the text table or a finished text. Only a button closes a `modal` one.
    DialogAsk(Session& session, const std::string& text, const std::function<void()>& ok = {},
              const std::function<void()>& cancel = {}, bool modal = false);

protected:
    void onEnter() override;

private:
    const bool leavesGame;
};
