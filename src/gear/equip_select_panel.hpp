#pragma once

#include "doors/gear.hpp"
#include "shell/base_dialog.hpp"

// Lets the player tick one or several pieces of equipment.
class EquipSelectPanel : public BaseDialog {
public:
    EquipSelectPanel(Session& session, const Doors::EquipChoice& choice);

protected:
    void onEnter() override;

private:
    bool isTicked(const Item* piece) const;
    void tap(int index);
    void showTick(int index);
    void showCount();

    Doors::EquipChoice choice;
    ListView& list = widget<ListView>("ListView");
};
