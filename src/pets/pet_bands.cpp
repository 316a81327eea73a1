#include "pets/pet_bands.hpp"

#include <fmt/format.h>

#include "core/record_json.hpp"

std::string PetBand::range() const { return fmt::format("{:.1f}-{:.1f}", min / 10.0, max / 10.0); }

PetBands readPetBands(const Model& model) {
    PetBands bands;
    readValue(model.files.readData(PlayerFiles::petWarning), bands);
    return bands;
}

void savePetBands(const Model& model, const PetBands& bands) {
    model.files.saveData(PlayerFiles::petWarning, writeValue(bands));
}
