#pragma once

#include "gear/equip_panel.hpp"

struct MeltYield;

// Melts up to five pieces of equipment down to materials and silver.
class EquipGCUI : public EquipPanel {
public:
    explicit EquipGCUI(Session& session);

    void setParams(int first);

protected:
    void onEnter() override;

private:
    using Pieces = std::vector<const Item*>;

    void setDatas(Pieces pieces);
    void dropGone();
    void showSlot(int place);
    void showYield(const MeltYield& yield);
    void choose();
    void equipGCReq();
    void melt();
    void sink();
    void takeOut();

    Pieces datas;
    bool melts = false;
    const std::vector<Node*> slots = widgets("img_icon_bg", 5);
    std::vector<Node*> cells;  // as many as were ever needed
    std::shared_ptr<Armature> fire;
};
