#include "shell/stove.hpp"

#include "shell/blocker.hpp"
#include "shell/press.hpp"

using namespace actions;

// Everything is placed from the furnace's lower left corner.
static Image& addImage(Node& stove, const char* picture, Vec2 at) {
    Image& image = stove.add(make<Image>(picture));
    image.setPosition(at);
    return image;
}

static Armature& addArmature(Node& stove, std::shared_ptr<Armature> made, const char* movement, Vec2 at,
                             int z) {
    Armature& armature = stove.add(std::move(made), z);
    armature.setPosition(at);
    armature.play(movement);
    return armature;
}

Stove::Stove(ArmatureManager& armatures)
    : ivStove(add(make<Image>("ui/ui_res/danlu.png"), 1)),
      ivFire(addImage(*this, "ui/ui_res/guang_black.png", {72, 126})),
      ivGossip1(addImage(*this, "ui/ui_res/stove_gossip.png", {76, 58})),
      ivGossip2(addImage(*this, "ui/ui_res/stove_gossip.png", {76, 58})),
      animPill(addArmature(*this, armatures.create(GameConst::ALCHEMY_STOVE_ANIMATION), "Alchemy_Pill",
                           {75, 230}, 0)),
      animFire(addArmature(*this, armatures.create(GameConst::ALCHEMY_STOVE_ANIMATION), "Alchemy_Fire",
                           {75, 84}, 2)),
      animSmoke(addArmature(*this, armatures.create(GameConst::Animation("animation/home/stove_smoke.csb")),
                            "Animation", {75, 236}, 2)),
      pillBg(add(make<Button>("ui/ui_res/youmingdan.png"), 2)) {
    setPosition(20, screenCenter().y - 270);
    ivStove.name = "ivStove";
    ivStove.setAnchor({0.5f, 0});  // where it gives way under the finger
    ivStove.setPosition(ivStove.size().width / 2, 0);
    ivGossip2.run(forever(rotateBy(3, 360)));
    pillBg.name = "pillBg";
    pillBg.setPosition(75, 230);
    show(empty);
}

void Stove::show(State state) {
    ivFire.setVisible(state != burning);
    ivGossip1.setVisible(state != burning);
    ivGossip2.setVisible(state == burning);
    animFire.setVisible(state == burning);
    animSmoke.setVisible(state == burning);
    animPill.setVisible(state == done);
    pillBg.setVisible(state == done);
}

void Stove::onTap(std::function<void()> action) {
    onPress(ivStove, rowPress, action);
    pillBg.onClick(std::move(action));
}

Vec2 Stove::mouth() const {
    const Size size = ivStove.size();
    return ivStove.toWorld({size.width / 2, size.height * 0.7f});
}
