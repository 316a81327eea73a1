#pragma once

#include <deque>

#include "pets/pet_bands.hpp"
#include "shell/base_dialog.hpp"
#include "shell/quantity.hpp"

// Sets which growth the player watches for in the pet shop.
class PetWarnPanel : public BaseDialog {
public:
    PetWarnPanel(Session& session, std::function<void(const PetBands& bands)> set);

private:
    void addBand(int grade);

    PetBands bands;
    std::deque<Quantity> steps;
};
