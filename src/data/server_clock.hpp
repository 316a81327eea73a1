#pragma once

#include <cmath>

#include "core/clock.hpp"
#include "core/time_utils.hpp"

// The game's time: the last time that the server told, running on at the device's pace. Before the first one
// it is the device's own.
class ServerClock {
public:
    explicit ServerClock(const Clock& device) : device(device) {}

    void setServerTime(Seconds time) {
        serverTime = time;
        osTimeFlag = deviceTime();
    }
    Seconds getSystemTime() const {
        return serverTime == 0 ? deviceTime() : serverTime + deviceTime() - osTimeFlag;
    }
    bool isToday(Seconds time) const { return TimeUtils::dateOf(time) == TimeUtils::dateOf(getSystemTime()); }

private:
    Seconds deviceTime() const { return Seconds(std::floor(device.now())); }

    const Clock& device;
    Seconds serverTime = 0;
    Seconds osTimeFlag = 0;
};
