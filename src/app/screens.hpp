#pragma once

#include "shell/screens.hpp"

// Every screen of the game that is opened through a door or by its tag.
const Screens& allScreens();
