#pragma once

#include "role/equip_stack.hpp"
#include "shell/base_dialog.hpp"

// Another player's card, and all that can be done to him. On its back stands what he fights with.
class RoleInfo : public BaseDialog {
public:
    RoleInfo(Session& session, const std::shared_ptr<const OtherPlayer>& player);

protected:
    void onEnter() override;
    void onExit() override;

private:
    void listenToTaps();
    void onClickChange();
    void onClickInto();
    void onClickPractice();
    void onClickMsg();
    void onClickAdd();
    void onClickArrest();
    void onGroupTouch();
    void copyNumber();
    void showFriendship(bool isFriend);

    // The two sides.
    void showInfo();
    void showRole();
    void roleSwitch(int slot);
    void setPet(int place);

    OtherPlayer data;
    bool isAdd = false;  // he has become a friend here
    bool isInfo = true;  // which side is seen
    Node& info = widget("iv_info");
    Node& role = widget("iv_role");
    EquipStack stack{session, data, role, [this](int slot) { roleSwitch(slot); }};
};
