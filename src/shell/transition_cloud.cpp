#include "shell/transition_cloud.hpp"

#include "shell/blocker.hpp"

static constexpr int cloudZ = 6000;
static constexpr GameConst::Animation clouds{"animation/transitionYun/transitionYun.csb"};

void TransitionCloud::show(std::function<void()> onCovered) {
    if (!layout) {
        engine().armatures.add(std::string(clouds.path));
        anim = make<Armature>(std::string(clouds.name));
        anim->setPosition(screenCenter().x, 0);
        layout = makeBlocker();
        layout->add(anim);
    }
    engine().director.runningScene()->add(layout, cloudZ);
    anim->onComplete([onCovered = std::move(onCovered)](const std::string&) {
        if (onCovered) onCovered();
    });
    anim->play("close");
}

void TransitionCloud::close(std::function<void()> onOpened) {
    if (!anim) return;
    anim->onComplete([this, onOpened = std::move(onOpened)](const std::string&) {
        directClose();
        if (onOpened) onOpened();
    });
    anim->play("show");
}

void TransitionCloud::directClose() {
    if (layout) layout->removeFromParent();
}

void TransitionCloud::openOver(Node& scene) {
    if (!layout) return;
    scene.add(layout, cloudZ);
    close();
}

void TransitionCloud::destory() {
    directClose();
    layout.reset();
    anim.reset();
    engine().armatures.remove(std::string(clouds.path));
}
