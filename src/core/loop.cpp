#include "core/loop.hpp"

#include <algorithm>

#include "core/guard.hpp"

void Loop::delayCall(double seconds, Callback callback, Life life) {
    delayedCalls.push_back({seconds, 0, std::move(callback), std::move(life)});
}

Loop::TimerId Loop::schedule(double interval, std::function<void(double)> callback, Life life) {
    timers.push_back(std::make_shared<Timer>(
        Timer{++lastTimer, interval, 0, birth(), false, std::move(callback), std::move(life)}));
    return lastTimer;
}

void Loop::unschedule(TimerId id) {
    for (const auto& timer : timers)
        if (timer->id == id) timer->cancelled = true;
}

void Loop::answer(Callback callback, Life life) {
    if (!ended) answers.push_back({std::move(callback), std::move(life)});
}

void Loop::addSource(Callback poll, Life life) { sources.push_back({std::move(poll), std::move(life)}); }

void Loop::addStep(std::function<void(double)> step, Life life) {
    steps.push_back({std::move(step), std::move(life)});
}

void Loop::deliver() {
    std::erase_if(sources, [](const Answer& source) { return source.life.ended(); });
    for (size_t i = 0; i < sources.size(); ++i) guarded(sources[i].callback);
    // What an answer brings about at once waits for the next round, or a chatty peer could hold the frame.
    for (size_t waiting = answers.size(); waiting > 0 && !answers.empty(); --waiting) {
        const Answer answer = std::move(answers.front());
        answers.pop_front();
        if (!answer.life.ended()) guarded(answer.callback);
    }
}

void Loop::frame() {
    ++number;
    runDelayedCalls();
    runTimers();
    for (size_t i = 0; i < steps.size(); ++i)
        if (!steps[i].life.ended()) guarded(steps[i].run, frameTime);
    std::erase_if(steps, [](const Step& step) { return step.life.ended(); });
}

void Loop::advance(double realSeconds) {
    owedTime = std::min(owedTime + realSeconds, 4 * frameTime);
    // Rounded, not cut off: a screen that shows 60 pictures a second, some a little early, gets one frame for
    // each and not now none and then two.
    while (owedTime + tolerance >= frameTime / 2) {
        owedTime -= frameTime;
        frame();
    }
}

void Loop::runDelayedCalls() {
    for (size_t i = 0; i < delayedCalls.size();) {
        DelayedCall& call = delayedCalls[i];
        call.passed += frameTime;
        if (call.passed + tolerance < call.delay) {
            ++i;
            continue;
        }
        const DelayedCall due = std::move(call);
        delayedCalls.erase(delayedCalls.begin() + std::ptrdiff_t(i));
        if (!due.life.ended()) guarded(due.callback);
    }
}

void Loop::runTimers() {
    const size_t count = timers.size();
    for (size_t i = 0; i < count; ++i) {
        const std::shared_ptr<Timer> timer = timers[i];  // its callback may add others and move the list
        if (timer->life.ended()) timer->cancelled = true;
        if (timer->cancelled || timer->birth == number) continue;
        timer->passed += frameTime;
        if (timer->passed + tolerance < timer->interval) continue;
        const double passed = timer->interval > 0 ? timer->interval : timer->passed;
        timer->passed -= passed;
        guarded(timer->callback, passed);
    }
    std::erase_if(timers, [](const auto& timer) { return timer->cancelled; });
}
