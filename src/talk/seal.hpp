#pragma once

#include "engine/ui/image.hpp"

// How a request was answered, as a seal on its card.
void showSeal(Image& seal, bool agreed);
// The same at the moment of the answer: it falls, and the card feels it.
void dropSeal(Image& seal, bool agreed);
