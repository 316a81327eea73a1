#pragma once

// How often a picture is drawn where the processor has to do it. While the player acts, in every frame; a
// scene that rests gets fewer, so that it leaves most of the processor to others.
class Pace {
public:
    static constexpr double budget = 0.35;  // processor cores
    static constexpr int most = 4;          // frames for a picture

    // Asked in every frame: whether it gets a picture. `worked` is the time that the program has had from all
    // processors.
    bool shows(bool rests, double now, double worked) {
        if (!rests) {
            frames = 2;
            measured = now;
            workedBefore = worked;
            return true;
        }
        if (now - measured >= 1) {
            const double cores = (worked - workedBefore) / (now - measured);
            if (cores > budget && frames < most)
                ++frames;
            else if (frames > 1 && cores * frames / (frames - 1) < budget)
                --frames;
            measured = now;
            workedBefore = worked;
        }
        passed = (passed + 1) % frames;
        return passed == 0;
    }

private:
    int frames = 2, passed = 0;
    double measured = 0, workedBefore = 0;
};
