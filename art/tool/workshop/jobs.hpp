#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

// All that the workshop can draw. A job is a line of a manifest, a sound of the score or a file of
// animations.
namespace art {

struct Job {
    std::string where;                            // "art/ui.txt:12", for messages
    std::string name;                             // "ui/kit/row"; for a file of animations its path
    std::string text;                             // its source, without the files that it reads
    std::function<std::set<std::string>()> draw;  // gives what is doubtful; throws when there is no result
    std::string insets =
        "";  // "62 62 62 62", left, top, right, bottom: borders that the game never stretches
};

std::vector<Job> pictureAndSoundJobs();  // those that take long come first
std::vector<Job> animationJobs();        // these may put finished figures together, so they come last

}  // namespace art
