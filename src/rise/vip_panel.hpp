#pragma once

#include "engine/ui/list_view.hpp"
#include "shell/base_layer.hpp"

// What recharging brings: the privileges of each VIP level with its gift, and the week card's gift of the
// day.
class VipPanel : public BaseLayer {
public:
    explicit VipPanel(Session& session);

    // 1 leaves the tab that was shown last; 2 is the card, to which the list of activities leads.
    void setParams(int kind);
    bool goBack() override;

protected:
    void onEnter() override;
    void onOpened() override;
    void onNews() override;

private:
    enum Tab { privileges = 1, card };

    void turnTo(int tab);
    void showProgress();
    void showPage(int page);
    void updateVip();
    void updateGift();
    void showTime();
    bool isCardTaken() const;
    void claim(int gift);

    const std::vector<Node*> tabs{&widget("tab_vip"), &widget("tab_gift")};
    PageView& pages = widget<PageView>("pageView");
    Button& getButton = widget<Button>("btn_vip_get");
    int type = 1;
    int tab = privileges;
    int index = 1;  // the VIP level of the shown page
};
