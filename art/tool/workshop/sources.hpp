#pragma once

#include <string>
#include <vector>

// All that the workshop draws: the lines of its manifests, the sounds of the score, the files of animations.
// This file and record.hpp need no drawing libraries, for tools/check-art uses them too.
namespace art {

struct Source {
    enum class Kind { picture, sound, animation };
    Kind kind;
    std::string file;  // "art/ui.txt"
    int line;
    std::string name;  // "ui/kit/row", "audio/hit"; of a file of animations its path
    std::string text;  // without the files that it names

    std::string where() const { return file + ":" + std::to_string(line); }
};

// In the order in which to draw them: animations last, for some put finished figures together.
std::vector<Source> allSources();

// How figures move. No source of its own: each figure reads it.
inline const std::string movementsOfFigures = "art/animations/figures.anim";

}  // namespace art
