#pragma once

#include "engine/ui/image.hpp"
#include "shell/armature_manager.hpp"

// Takes every touch while the program is busy, and says so at once or after a while. It does not count: one
// close ends it, however often it was shown.
class NetLoading {
public:
    // The turning sign for whatever is waited for.
    static constexpr GameConst::Animation animation{"animation/ui/NetLoading/NetLoading.csb"};

    explicit NetLoading(ArmatureManager& armatures) : armatures(armatures) {}
    NetLoading(const NetLoading&) = delete;
    NetLoading& operator=(const NetLoading&) = delete;
    ~NetLoading() { close(); }

    void show(double delay = 0);
    void close();
    // Stays until it is let go, whoever closes it meanwhile: for a purchase in a store.
    void hold();
    void letGo();
    // The back key does nothing meanwhile.
    bool isShown() const { return shown; }

private:
    void build();

    ArmatureManager& armatures;
    bool shown = false;
    bool held = false;
    std::shared_ptr<Layout> overlay;
    NodeRef panel;
    std::shared_ptr<Armature> spinner;
};
