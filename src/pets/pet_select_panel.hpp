#pragma once

#include "doors/pets.hpp"
#include "shell/base_ui.hpp"

// Lets the player choose one of his pets, or the three that are to be merged.
class PetSelectPanel : public BaseUI {
public:
    PetSelectPanel(Session& session, const Doors::PetChoice& choice);

private:
    bool isTicked(int index) const;
    void tap(int index);
    void tick(int id);
    void showTicks();
    void showTick(int index);

    const Doors::PetChoice choice;
    const int most;
    const PetData::Pets pets;
    std::vector<int> ticked;
    ListView& list = widget<ListView>("ListView");
};
