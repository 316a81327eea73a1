#include "dialog/dialog_bubble.hpp"

#include "data/bubble_rules.hpp"
#include "dialog/message_text.hpp"
#include "shell/price.hpp"

DialogBubble::DialogBubble(Session& session, const std::string& text, const std::function<void()>& fly,
                           const std::function<void()>& retry)
    : BaseDialog(session, "DialogBubble", {.closesOutside = false}) {
    setMessage(widget<Label>("tx_info"), window, session.getText(text));
    widget<Label>("txt_cost").setText(session.getText("Gold_1", BubbleRules::retryGold));
    onClick("btn_fly", [this, fly] { close(fly); });
    onClick("btn_retry", [this, retry] {
        if (Price(this->session).goldHere(BubbleRules::retryGold).ask()) close(retry);
    });
}
