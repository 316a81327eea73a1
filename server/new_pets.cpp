#include "server/new_pets.hpp"

#include <algorithm>

#include "data/pet_rules.hpp"
#include "server/chance.hpp"
#include "server/world.hpp"

static int drawGrow(World& world, const PetRow& kind, int bonus) {
    std::array<PetRow::Band, 5> bands = kind.bands();
    for (PetRow::Band& band : bands) band.share *= 100;
    PetRow::Band &white = bands[0], &violet = bands[3];
    white.share -= bonus;
    violet.share += bonus;
    const PetRow::Band* band = draw(world.random, bands, &PetRow::Band::share);
    return band ? world.random.between(band->min, band->max) : white.min;
}

std::vector<PetOffer> callPets(World& world, int bonus) {
    std::vector<PetOffer> offers;
    for (int site = 1; site <= 3; ++site) {
        const PetRow& kind = drawPetKind(world);
        offers.push_back({.site = site,
                          .petId = kind.id,
                          .grow = drawGrow(world, kind, bonus),
                          .skills = {drawPetSkill(world, {})}});
    }
    return offers;
}

const PetRow& drawPetKind(World& world) {
    const auto& kinds = world.tables.pet.all();
    const PetRow* const* kind = draw(world.random, kinds, &PetRow::flush_get);
    return kind ? **kind : *kinds.front();
}

int drawPetSkill(World& world, const std::vector<int>& known, int PetSkillRow::*odds) {
    const ConfigPetSkill& skills = world.tables.petSkill;
    const auto weight = [&](const PetSkillRow* skill) {
        const bool isKnown = std::any_of(known.begin(), known.end(), [&](int id) {
            const PetSkillRow* other = skills.getVarById(id);
            return other && other->belong == skill->belong;
        });
        return isKnown ? 0 : skill->*odds;
    };
    const PetSkillRow* const* skill = draw(world.random, skills.all(), weight);
    return skill ? (*skill)->id : 0;
}

void learnSkills(World& world, Pet& pet) {
    const auto count = size_t(PetRules::skillsAt(pet.level));
    while (pet.skills.size() < count) pet.skills.push_back(drawPetSkill(world, pet.skills));
    while (!pet.study.empty() && pet.study.size() < pet.skills.size())
        pet.study.push_back(drawPetSkill(world, pet.study));
}
