#include "engine/scene/director.hpp"

#include "engine/engine.hpp"

Scene::Scene() { setSize(engine().screen.size()); }

// The colour over a change of scenes.
class Director::Curtain : public Node {
public:
    explicit Curtain(Color color) {
        setColor(color);
        setSize(engine().screen.size());
    }

protected:
    void build(Mesh& mesh) override {
        if (const RegionRef dot = engine().pictures.atlas.whiteDot())
            mesh.add(dot->texture, bounds(), dot->u0, dot->v0, dot->u1, dot->v1);
    }
};

Director::~Director() {
    while (!scenes.empty()) {
        const SceneRef scene = std::move(scenes.back());
        scenes.pop_back();
        scene->exitStage();
    }
}

void Director::replaceScene(SceneRef scene, Fade fade) {
    change([this, scene = std::move(scene), fade] {
        const SceneRef old = leaveTop();
        if (old) scenes.pop_back();
        scenes.push_back(scene);
        enter(old.get(), fade);
    });
}

void Director::restart(SceneRef scene) {
    change([this, scene = std::move(scene)] {
        leaveTop();
        for (SceneRef& old : scenes) stage.keepUntilFrameEnds(std::move(old));
        scenes.assign(1, scene);
        enter(nullptr, {});
    });
}

void Director::pushScene(SceneRef scene, Fade fade) {
    change([this, scene = std::move(scene), fade] {
        Scene* covered = runningScene();
        if (covered) covered->exitStage();
        scenes.push_back(scene);
        enter(covered, fade);
    });
}

void Director::popScene() {
    change([this] {
        if (scenes.size() < 2) return;
        leaveTop();
        scenes.pop_back();
        enter(nullptr, {});
    });
}

// The running scene exits for good. It still counts as the running one for its exit hooks.
SceneRef Director::leaveTop() {
    if (scenes.empty()) return nullptr;
    const SceneRef old = scenes.back();
    old->exitStage();
    old->forgetWork();
    stage.keepUntilFrameEnds(old);
    return old;
}

// One asked for inside an enter or exit hook follows when the present one is complete.
void Director::change(std::function<void()> apply) {
    waitingChanges.push_back(std::move(apply));
    if (changing) return;
    changing = true;
    for (size_t i = 0; i < waitingChanges.size(); ++i) {
        endFade();
        const auto next = std::move(waitingChanges[i]);
        next();
    }
    waitingChanges.clear();
    changing = false;
}

void Director::enter(Scene* old, const Fade& fade) {
    stage.markChanged();
    Scene& scene = *runningScene();
    scene.enterStage();
    if (fade.seconds <= 0 || !old) return scene.onTransitionEnd();
    fading = true;
    fadeLength = fade.seconds;
    fadePassed = 0;
    leaving = std::static_pointer_cast<Scene>(old->shared_from_this());
    curtain = make<Curtain>(fade.color);
    curtain->setOpacity(0);
}

void Director::endFade() {
    if (!fading) return;
    fading = false;
    curtain.reset();
    if (leaving) stage.keepUntilFrameEnds(std::move(leaving));
    leaving.reset();
    stage.markChanged();
}

void Director::advanceFade(double seconds) {
    if (!fading) return;
    fadePassed += float(seconds);
    const float half = fadeLength / 2;
    if (fadePassed + float(Loop::tolerance) >= fadeLength) {
        endFade();
        runningScene()->onTransitionEnd();
        return;
    }
    if (fadePassed >= half && leaving) {
        stage.keepUntilFrameEnds(std::move(leaving));
        leaving.reset();
    }
    curtain->setOpacity(255 * (1 - std::abs(fadePassed - half) / half));
    stage.markChanged();
}

bool Director::draw() { return stage.draw(leaving ? leaving.get() : runningScene(), curtain.get()); }

Shares Director::shown() const {
    Shares shares;
    for (const SceneRef& scene : scenes) scene->addShown(shares);
    if (leaving) leaving->addShown(shares);
    return shares;
}

void Director::rebuild() {
    if (Scene* scene = runningScene()) scene->rebuild();
    if (leaving) leaving->rebuild();
    if (curtain) curtain->rebuild();
    stage.markChanged();
}
