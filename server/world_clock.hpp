#pragma once

#include <cstdint>

#include "core/clock.hpp"
#include "core/time_utils.hpp"

// The world's own time. Its calendar is the device's, moved by whole days: the great events of the game lie
// in the summer of 2015, so a new world begins in the week of Monday, 22 June 2015, on today's weekday, and
// it is always the same hour there as here, also where one of them has summer time.
//
// The world's time never runs backwards. In the night when summer time ends, it stands for an hour. And the
// device's time may be set back, by hand or by another system on the same machine: the world goes on from
// where it was. It is ahead then, until the device's time is right again: else each such mistake would move
// the world's days further away from the players'.
class WorldClock : public Clock {
public:
    // What it needs to go on as it stood when the world was left, all in seconds.
    struct State {
        double shift = 0;   // of the calendar, against the device's
        double lead = 0;    // over the device's time, where that was set back
        double device = 0;  // the latest times
        double world = 0;
    };

    explicit WorldClock(const Clock& device);

    double now() const override;
    void set(double seconds);
    void resume(const State& left);
    const State& state() const { return last; }

private:
    double move(double deviceTime) const;

    const Clock& device;
    mutable State last;
    mutable double offset = 0;  // between the two times, which holds for this quarter of an hour
    mutable std::int64_t quarter = -1;
};

// A moment's date where the server runs, as one number that rises with the days.
int dateNumber(Seconds time);
