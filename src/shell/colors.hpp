#pragma once

#include <string>

#include "engine/gfx/geometry.hpp"

// What colours mean on all screens. Qualities run from 1 to 5.

Color getColorByType(int quality);           // of equipment, stars and realms
Color getColorByPetSkillLevel(int quality);  // of pet skills, and of a pet's growth
Color getItemColor(int quality);             // of an item's name
Color getColorBySex(int sex);                // of a player's name
Color getCostColor(bool enough);             // of what something takes, on paper
// The text behind the colour mark of its quality, for a rich text.
std::string getEquipNatureColor(int quality, const std::string& text);
