#include "dialog/dialog_ask.hpp"

#include "dialog/message_text.hpp"

DialogAsk::DialogAsk(Session& session, const std::string& text, const std::function<void()>& ok,
                     const std::function<void()>& cancel, bool modal)
    : BaseDialog(session, "DialogAsk", {.closesOutside = !modal}), leavesGame(text == "End_1") {
    setMessage(widget<Label>("tx_info"), window, session.getText(text));
    onClick("btn_ok", [this, ok] { close(ok); });
    onClick("btn_cancel", [this, cancel] { close(cancel); });
    if (!leavesGame) return;
    widget<Image>(widget("btn_ok"), "iv_title").setPicture("ui/ui_res/tongyong_tuichu_jieshuzi_img.png");
    widget<Image>(widget("btn_cancel"), "iv_title").setPicture("ui/ui_res/tongyong_tuichu_zaiwanzi_img.png");
}

void DialogAsk::onEnter() {
    BaseDialog::onEnter();
    if (leavesGame) setZ(999'999);
}
