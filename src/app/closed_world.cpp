#include "app/closed_world.hpp"

#include "config/config_language.hpp"
#include "config/table.hpp"
#include "config/tables.hpp"
#include "engine/engine.hpp"
#include "engine/ui/image.hpp"

static std::string textOf(WorldFault::Kind fault, const std::filesystem::path& folder) {
    TableFaults faults;
    const Tables tables(engine().files, faults);
    const std::string key = "World_" + std::to_string(int(fault));
    return fault == WorldFault::inUse ? tables.language.getText(key)
                                      : tables.language.getText(key, folder.string());
}

ClosedWorld::ClosedWorld(WorldFault::Kind fault, const std::filesystem::path& folder)
    : text(textOf(fault, folder)) {
    add(make<Image>("scene/entry.jpg")).setPosition(size().width / 2, size().height / 2);
}

void ClosedWorld::onEnter() {
    constexpr Size frame{600, 260};  // a path has no blanks to break at
    alert.show(text, {.size = frame, .yesCallBack = [] { engine().director.end(); }, .removeNoBtn = true},
               this);
}
