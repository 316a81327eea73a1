#include "rise/skill_panel.hpp"

#include "rise/pulse_stack.hpp"
#include "rise/skill_stack.hpp"
#include "rise/state_stack.hpp"

SkillPanel::SkillPanel(Session& session)
    : BaseLayer(session, "SkillPanel"),
      pages{make<SkillStack>(session), make<PulseStack>(session), make<StateStack>(session)} {
    for (const auto& page : pages) {
        widget("pages").add(page);
        page->setEdges({.left = 0, .right = 0, .top = 0, .bottom = 0});
    }
    initTab(tabs, 0, [this](int number) {
        if (number != current) turnTo(number);
    });
}

void SkillPanel::turnTo(int number) {
    current = number;
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->setVisible(int(i) + 1 == number);
    CultivationTab& page = *pages[size_t(number - 1)];
    page.choose(page.first());
}

void SkillPanel::onEnter() {
    BaseLayer::onEnter();
    const int tab = selectIndex >= 1 && selectIndex <= int(pages.size()) ? selectIndex : 1;
    if (tab == current) return pages[size_t(tab - 1)]->update();  // where the player left it
    chooseTab(tabs, tab);
    turnTo(tab);
}

void SkillPanel::onExit() {
    for (const int step : {70, 58})
        if (session.guide.curStep() == step) session.guide.doGuide();
    BaseLayer::onExit();
}
