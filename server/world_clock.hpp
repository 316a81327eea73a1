#pragma once

#include <algorithm>

#include "core/clock.hpp"
#include "core/time_utils.hpp"

// The world's own time. It runs as fast as the device's, but the great events of the game lie in the summer
// of 2015, so a new world begins in the week of Monday, 22 June 2015: on today's weekday, at the present
// hour.
//
// The device's time may be set back, by hand or by another system on the same machine; the world's never runs
// backwards, but goes on from where it was.
class WorldClock : public Clock {
public:
    explicit WorldClock(const Clock& device) : device(device), offset(firstOffset(device.now())) {}

    double now() const override {
        const double time = device.now() + offset;
        offset += std::max(0.0, latest - time);
        return latest = std::max(latest, time);
    }
    void set(double seconds) {
        offset = seconds - device.now();
        latest = seconds;
    }
    double shift() const { return offset; }  // against the device's time

private:
    static double firstOffset(double deviceTime);

    const Clock& device;
    mutable double offset;
    mutable double latest = 0;
};

// A moment's date where the server runs, as one number that rises with the days.
int dateNumber(Seconds time);
