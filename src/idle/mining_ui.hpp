#pragma once

#include "idle/mine_view.hpp"

// The player's own mine: minerals are sought, put into slots, dug out and taken.
class MiningUI : public MineView {
public:
    MiningUI(Session& session, int slot);

protected:
    void update() override;

private:
    void updatePrice();
    void updateFound(size_t index);
    void updateWork();
    void updateRent();

    bool isHalfPrice() const;
    int searchCost() const;
    void search();
    void sendSearch();
    void start(size_t index);
    void rent();
    void invite();

    const std::vector<Node*> found = widgets("panel_item_bg", 3);
};
