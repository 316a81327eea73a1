#pragma once

#include "data/mine_rules.hpp"
#include "shell/base_ui.hpp"

// A mine, the own one or that of another player: its five slots, and the mineral of one of them with those
// who dig there.
class MineView : public BaseUI {
protected:
    enum class Whose { own, visited };
    MineView(Session& session, const std::string& layout, Whose whose, const PlayerData& owner, int slot);

    void onEnter() override;
    // Draws everything as it stands now: each second, and when the player's state has changed.
    virtual void update();
    void turnTo(int num);

    SlotState stateOf(int num) const;
    SlotState state() const { return stateOf(currentIndex); }
    const MineSlot& slot() const { return getMineralSlot(owner, currentIndex); }
    // None when the slot holds no mineral.
    const struct CoalRow* mineral() const;

    int currentIndex;
    Node& middle = widget("panel_middle");

private:
    struct Seat {
        Node& place;
        std::string who;  // the player whose figure digs there
        std::shared_ptr<Armature> figure;
    };

    void updateSlot(int num, Node& cell);
    void updateMineral();
    void updateSeat(size_t index);
    std::optional<MineHelper> diggerAt(size_t seat) const;
    std::shared_ptr<Armature> makeDigger(const MineHelper& person, size_t seat) const;
    void updateLight();

    const Whose whose;
    const PlayerData& owner;
    std::vector<Seat> seats;
    std::shared_ptr<Armature> light;  // of the mineral: it grows, or is ready
};
