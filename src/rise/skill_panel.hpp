#pragma once

#include "rise/cultivation_tab.hpp"
#include "shell/base_layer.hpp"

// The player's cultivation: skills, meridians and realms.
class SkillPanel : public BaseLayer {
public:
    explicit SkillPanel(Session& session);

    // 1 skills, 2 meridians, 3 realms; else skills.
    void setParams(int tab) { selectIndex = tab; }

protected:
    void onEnter() override;
    void onExit() override;

private:
    void turnTo(int number);

    const std::vector<Node*> tabs{&widget("tab_skill"), &widget("tab_pulse"), &widget("tab_state")};
    std::vector<std::shared_ptr<CultivationTab>> pages;
    int selectIndex = 1;
    int current = 0;
};
