#pragma once

#include "engine/ui/image.hpp"
#include "shell/armature_manager.hpp"

// The soap bubble that floats in a home during its festival.
std::shared_ptr<Layout> makeBubble(ArmatureManager& armatures);
