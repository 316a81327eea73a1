#include "shell/armature_manager.hpp"

#include "engine/engine.hpp"

void ArmatureManager::loadHomeArmature(std::string_view path) {
    engine().armatures.add(*assetsTable.emplace(path).first);
}

void ArmatureManager::destoryHomeArmature() {
    for (const std::string& path : assetsTable) engine().armatures.remove(path);
    assetsTable.clear();
}

std::shared_ptr<Armature> ArmatureManager::create(const GameConst::Animation& animation) {
    loadHomeArmature(animation.path);
    return make<Armature>(std::string(animation.name));
}

void ArmatureManager::playAndRemove(Armature& armature, const std::string& movement,
                                    std::function<void()> callback) {
    armature.onComplete([&armature, callback = std::move(callback)](const std::string&) {
        armature.removeFromParent();
        if (callback) callback();
    });
    armature.play(movement);
}
