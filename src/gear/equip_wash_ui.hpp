#pragma once

#include "gear/piece_panel.hpp"

// Rolls the special attributes of a piece of equipment anew. The new ones replace the old when they are kept.
class EquipWashUI : public PiecePanel {
public:
    explicit EquipWashUI(Session& session);

protected:
    void showPiece() override;

private:
    void equipWashReq();
    void wash();
    void equipWashSaveReq();
    void turnOver();
    void moveOver();

    Node& oldRoll = widget("panel_old");
    Node& newRoll = widget("panel_new");
};
