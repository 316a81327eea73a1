#pragma once

#include "gear/auto_run.hpp"
#include "shell/base_ui.hpp"

struct ArmRow;
struct Spirit;

// Feeds the player's weapon with spirits: it gains experience and levels, and grows by luck. VIP players may
// let it go on by itself.
class Quenching : public BaseUI {
public:
    explicit Quenching(Session& session);

    void setParams(int quality);  // of the spirit that is chosen first; 0: the white one
    bool goBack() override;

private:
    void onEnter() override;
    void onNews() override {
        if (!attempts.isBusy()) update();
    }
    void runOutAnim(const std::function<void()>& ended) override;

    const ArmRow& level() const;
    bool isAtTop() const;
    const Spirit& spirit() const;
    int spiritItem() const;

    void slide(float from, float to);
    void update();
    void choose(int index);
    void showInfo();

    void start();
    void quench();
    void fly(int exp, int grow);
    void arrive(int exp, int grow);

    const std::vector<Node*> ghosts = widgets("ghost", 3);
    Node &left = widget("ly_left"), &right = widget("ly_right");
    const float leftHome = left.position().x, rightHome = right.position().x;
    Image& weapon = widget<Image>("iv_weapon");
    int chosen = 0;
    std::string stage;  // the weapon's picture that was shown last
    AutoRun attempts{widget<Button>("btn_start"), widget("btn_stop"), [this] { quench(); }};
};
