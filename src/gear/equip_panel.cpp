#include "gear/equip_panel.hpp"

#include "doors/role.hpp"

bool EquipPanel::goBack() {
    runOutAnim([this] {
        if (returnSlot)
            session.panels.goBackTo(Doors::RolePanel, returnSlot);
        else
            session.panels.closeMainPanel();
    });
    return true;
}

// The panel is kept, and comes back without them.
void EquipPanel::onExit() {
    for (const auto& effect : std::exchange(effects, {}))
        if (const NodeRef playing = effect.lock()) playing->removeFromParent();
    BaseLayer::onExit();
}

void EquipPanel::play(const GameConst::Animation& animation, const Node& over, std::function<void()> then) {
    constexpr int z = 100;
    const auto effect = session.armatures.create(animation);
    effect->setPosition(toNode(over.toWorld({over.size().width / 2, over.size().height / 2})));
    add(effect, z);
    std::erase_if(effects, [](const auto& played) { return played.expired(); });
    effects.push_back(effect);
    ArmatureManager::playAndRemove(*effect, std::string(animation.name), std::move(then));
}
