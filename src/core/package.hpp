#pragma once

#include "core/files.hpp"
#include "core/result.hpp"

// An update package is a zip of paths as under res/: tables, layouts, pictures, animations, sounds. It is
// unpacked aside, over a copy of the patches that are there, and takes effect as a whole or not at all. One
// that names a path outside the patch folder, or a link, is refused.
Result<void> installPackage(const std::string& package, const WritableFileUtils& files);

// Puts the patches back if the program ended in the middle of an installation.
void recoverPatches(const WritableFileUtils& files);
