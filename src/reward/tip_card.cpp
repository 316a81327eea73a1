#include "reward/tip_card.hpp"

using namespace actions;

TipCard::TipCard(Session& session, const std::string& layout, const Style& style)
    : BaseUI(session, layout), style(style) {
    root->onClick([this] { close(); });
    root->setSwallows(style.swallows);
}

void TipCard::onEnter() {
    BaseUI::onEnter();
    setZ(style.z);
    setOpacity(0);
    run(fadeIn(style.fadeIn));
}

void TipCard::runOutAnim(const std::function<void()>& ended) {
    root->setTakesTouches(false);
    stopActions();
    run(sequence(fadeOut(style.fadeOut), call(ended)));
}
