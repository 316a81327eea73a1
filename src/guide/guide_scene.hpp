#pragma once

#include "guide/cartoon.hpp"
#include "shell/game_scene.hpp"

// The opening film, page after page, from the one that the player has reached.
class GuideScene : public GameScene {
public:
    using GameScene::GameScene;

protected:
    // Also after the fight, which lies over the film.
    void onEnter() override { changeGuideScene(session.guide.curStep()); }

private:
    void changeGuideScene(int page);

    std::shared_ptr<Cartoon> shown;
};
