#pragma once

#include <array>

#include "pets/pet_stage.hpp"
#include "pets/pet_tab.hpp"

// The stars of one pet pass to another one, which has none, and may pass back.
class PetInheritStack : public PetTab {
public:
    explicit PetInheritStack(Session& session);

protected:
    void begin() override;
    void onNews() override;

private:
    enum Side { from, to };
    struct Cell {
        Node& node;
        PetStage stage;
        int petId = 0;
    };

    Cell cell(const char* name) { return {widget(name), {session, widget(widget(name), "stage")}}; }
    const Pet* petAt(Side side) const { return pet(cells[side].petId); }
    void choose(Side side);
    void update();
    void showCell(Side side);
    void showCost(const Pet* giver);
    void inherit();
    void passed(bool hasFallen);

    std::array<Cell, 2> cells{cell("petCell1"), cell("petCell2")};
    bool isDone = false;  // the next choice begins anew
};
