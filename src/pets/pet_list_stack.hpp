#pragma once

#include "pets/pet_tab.hpp"

// All pets, a row for each place that the player has for them. Another place can be bought, and new pets are
// called from here.
class PetListStack : public PetTab {
public:
    explicit PetListStack(Session& session);

protected:
    void onEnter() override;
    void begin() override;

private:
    int rows() const;
    void showRow(int index, Node& row);
    void showEmpty(int index, Node& row);
    void tap(int index);
    void placeBought();

    ListView& list = widget<ListView>("ListView");
};
