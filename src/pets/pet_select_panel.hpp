#pragma once

#include "doors/pets.hpp"
#include "shell/base_ui.hpp"
#include "shell/record_list.hpp"

// Lets the player choose one of his pets, or the three that are to be merged.
class PetSelectPanel : public BaseUI {
public:
    PetSelectPanel(Session& session, const Doors::PetChoice& choice);

private:
    bool isTicked(int id) const;
    void showRow(const Pet& pet, Node& row);
    void tap(const Pet& pet);
    void tick(int id);

    const Doors::PetChoice choice;
    const int most;
    std::vector<int> ticked;
    RecordList<&Pet::id> rows;
};
