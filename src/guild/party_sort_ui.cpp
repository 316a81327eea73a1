#include "guild/party_sort_ui.hpp"

#include "shell/press.hpp"

PartySortUI::PartySortUI(Session& session, int order, const std::function<void(int)>& done)
    : BaseDialog(session, "party_sort") {
    for (const int number : {1, 2})
        onPress(widget("sort_panel" + std::to_string(number)), rowPress, [this, number] { choose(number); });
    onClick("ok_btn", [this, done] { close([done, chosen = chosen] { done(chosen); }); });
    onClick("close_btn", [this] { close(); });
    returnPresses("ok_btn");
    choose(order);
}

void PartySortUI::choose(int order) {
    chosen = order;
    for (const int number : {1, 2}) {
        Image& card = widget<Image>("sort_panel" + std::to_string(number));
        card.setPicture(number == chosen ? "ui/kit/row_hot.png" : "ui/kit/row.png");
        widget(card, "dot").setVisible(number == chosen);
    }
}
