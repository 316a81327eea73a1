#pragma once

#include <functional>

#include "engine/ui/image.hpp"
#include "shell/armature_manager.hpp"

// Clouds that close over the whole screen, so that something else may stand there when they open. Within a
// scene:
//     clouds.show([&] { …; clouds.close(); });
// Between scenes the new one lets them open over itself, with openOver().
class TransitionCloud {
public:
    TransitionCloud() = default;
    TransitionCloud(const TransitionCloud&) = delete;
    TransitionCloud& operator=(const TransitionCloud&) = delete;
    ~TransitionCloud() { directClose(); }

    // `onCovered` runs when nothing is to be seen any more. A close() before that drops it.
    void show(std::function<void()> onCovered = {});
    // Opens them; without a show() before, nothing happens.
    void close(std::function<void()> onOpened = {});
    bool isShown() const { return layout && layout->isOnStage(); }
    // Takes them away at once.
    void directClose();
    // For a scene that begins: takes over the clouds, if there are any, and opens them.
    void openOver(Node& scene);
    // Lets go of everything.
    void destory();

private:
    std::shared_ptr<Layout> layout;
    std::shared_ptr<Armature> anim;
};
