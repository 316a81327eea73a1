#pragma once

#include "role/equip_stack.hpp"
#include "role/figure_stage.hpp"
#include "role/page_panel.hpp"

// The player himself, what he wears, and the ways to something better.
class RolePanel : public PagePanel {
public:
    explicit RolePanel(Session& session);

    void setParams(int slot);

protected:
    void onEnter() override;
    void onExit() override;
    void onOpened() override { session.guide.doGuide(); }

private:
    void select(int slot);
    void onIconClicked(int slot);
    // What lies in the chosen slot; none when it has gone meanwhile.
    const Item* piece() const { return stack.worn(stack.selected()); }
    void chooseFromBag(int slot);
    void putOn(int slot, const std::string& icon);
    void takeOff();
    void update();

    std::weak_ptr<Node> flying;  // a piece on its way to its slot
    FigureStage figure{session, widget("stage")};
    EquipStack stack{session, session.model.playerData, *root, [this](int slot) { onIconClicked(slot); }};
};
