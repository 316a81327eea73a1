#pragma once

#include <vector>

#include "data/model.hpp"

// From which growth on the player watches for pets of a grade, 1 to 3. His device remembers it.
struct PetBand {
    bool selected = true;
    int min = 0;
    int max = 0;

    static void fields(auto&& field) {
        field("selected", &PetBand::selected);
        field("min", &PetBand::min);
        field("max", &PetBand::max);
    }

    bool holds(int grow) const { return selected && min <= grow && grow <= max; }
    // "2.0-2.9"
    std::string range() const;
};
using PetBands = std::vector<PetBand>;

// None as long as he has not set any.
PetBands readPetBands(const Model& model);
void savePetBands(const Model& model, const PetBands& bands);
