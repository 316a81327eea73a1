#pragma once

#include "engine/ui/image.hpp"

// How a request was answered, as a stamp on its card.
void showStamp(Image& stamp, bool agreed);
// The same at the moment of the answer: it falls, and the card feels it.
void dropStamp(Image& stamp, bool agreed);
