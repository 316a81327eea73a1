#pragma once

#include "engine/scene/node.hpp"

// Mist and petals on their way across the whole screen: the air of the sign-in.
void fillAir(Node& air);
