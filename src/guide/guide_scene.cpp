#include "guide/guide_scene.hpp"

void GuideScene::changeGuideScene(int page) {
    if (shown) shown->removeFromParent();
    shown = makeCartoon(session, page, [this](int next) {
        session.guide.saveCartoon(next);
        changeGuideScene(next);
    });
    add(shown).setOpacity(0);
    shown->run(actions::fadeIn(0.3f));
}
