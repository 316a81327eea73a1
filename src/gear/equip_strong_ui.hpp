#pragma once

#include "gear/auto_run.hpp"
#include "gear/piece_panel.hpp"

// Strengthens a piece of equipment, level by level; for VIPs by itself, until something is missing.
class EquipStrongUI : public PiecePanel {
public:
    explicit EquipStrongUI(Session& session);

protected:
    void onEnter() override;
    void choose() override;
    void showPiece() override;

private:
    enum Outcome { fallen = -1, failed, risen };

    ItemCount material() const;  // that the next attempt takes
    void onStrongClicked();
    void attempt();
    void equipStrongReq();
    void send();
    void showOutcome(Outcome outcome, const Item& before);

    bool mayFall() const;
    bool isProtected() const { return mayFall() && useStone.isSelected(); }
    void showProtection();
    void chooseStone(bool use);

    void goOn();
    bool maySetAuto();
    void endRun();

    CheckBox& useStone = widget<CheckBox>("cb_use_item");
    CheckBox& autoBox = widget<CheckBox>("cb_auto");
    Button& start = widget<Button>("btn_strong");
    AutoRun attempts{start, widget("btn_stop"), [this] { goOn(); }};
    Node& level = widget(slot, "txt_strong");
};
