#include "config/config_pet.hpp"

std::optional<int> ConfigPetGrow::getIdByGrow(int grow) const {
    const PetGrowRow* tier =
        first([&](const PetGrowRow& row) { return row.grow_min <= grow && grow <= row.grow_max; });
    return tier ? std::optional(tier->id) : std::nullopt;
}
