#pragma once

#include <vector>

#include "config/config_pet.hpp"
#include "data/player_data.hpp"

class World;

// How pets come into the world.

// Three that come when they are called. `bonus`, out of 10000, adds to the chance of each to be violet.
std::vector<PetOffer> callPets(World& world, int bonus);
// Each kind as often as "pet.tsv" says.
const PetRow& drawPetKind(World& world);
// A skill of a kind that isn't among the known ones. The odds of its level are a column of "pet_skill.tsv".
int drawPetSkill(World& world, const std::vector<int>& known,
                 int PetSkillRow::*odds = &PetSkillRow::probability);
// What a pet of its level knows by now, in the skills that wait to be kept, too.
void learnSkills(World& world, Pet& pet);
