#include "login/entry_scene.hpp"

#include "engine/ui/image.hpp"

static const char* entryPicture(const Settings& settings) {
    if (settings.USE_SDK) {
        switch (settings.PLATFORM_SDK) {
        case 9: return "scene/entry_downjoy.jpg";
        case 32: return "scene/entry_sogou.jpg";
        case 49: return "scene/entry_haima.jpg";
        case 60: return "scene/entry_4399.jpg";
        case 61: return "scene/entry_mumayi.jpg";
        default: return "scene/entry.jpg";
        }
    }
    switch (settings.PLATFORM) {
    case 1:
    case 2: return "scene/txentry.jpg";
    case 13: return "scene/entry_anzhi.jpg";
    default: return "scene/entry.jpg";
    }
}

EntryScene::EntryScene(const Settings& settings, std::function<void()> next) {
    add(make<Image>(entryPicture(settings))).setPosition(size().width / 2, size().height / 2);
    after(1, std::move(next));
}
