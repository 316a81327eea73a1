#pragma once

#include "climb/parallax_view.hpp"
#include "shell/power_bar.hpp"

// The map of a tower with its buttons, laid over the home. As long as it is open the main panels lie on it,
// below its buttons, and fights lead back to it.
class PveMapScene : public BaseUI {
public:
    // `type` is a Tower::Type.
    PveMapScene(Session& session, int type);

    void onBackKey() override { backToGate(); }
    bool covers() const override { return false; }  // the map, which lies behind its buttons, takes the taps

protected:
    void onEnter() override;
    void onExit() override;
    void onNews() override { showBadges(); }

private:
    class PanelLayer;

    void backToGate();
    static float sideHeight();
    void showBadges();

    const int type;
    Node& backUiLayer;
    Node& frontUiLayer;
    Node& badges;
    PowerBar& powerBar;
};
