#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "core/owner.hpp"

// The order of everything that happens in time. Between two frames come the waiting answers (network,
// downloads, bridge) and then input; within a frame delayed calls, global timers and the steps that others
// registered.
//
// What is started takes its first step in the next frame: compare birth() at the start with frameNumber().
class Loop {
public:
    // Effects count frames (a typed character every fifth, a list row each), so a frame lasts the same
    // everywhere.
    static constexpr double frameTime = 1.0 / 60;
    // Sums of frame times miss round numbers by a hair; 0.1 s is six frames all the same.
    static constexpr double tolerance = 1e-6;

    using Callback = std::function<void()>;
    using TimerId = std::uint32_t;

    Loop() = default;
    Loop(const Loop&) = delete;
    Loop& operator=(const Loop&) = delete;
    ~Loop() { ended = true; }

    // Runs once when this much frame time has passed. Cannot be cancelled; due calls run in the order asked
    // for, and one asked for by another delayed call is reached in the same frame.
    void delayCall(double seconds, Callback callback, Life life);

    // Runs after each interval, in every frame when it is 0. Keeps the remainder: 60 ticks of a second take
    // 60 s.
    TimerId schedule(double interval, std::function<void(double seconds)> callback, Life life);
    void unschedule(TimerId id);

    // An answer from outside the frame. Answers run in the order in which they arrived.
    void answer(Callback callback, Life life);
    // Asked before answers are delivered, to let a transport hand over what has arrived.
    void addSource(Callback poll, Life life);
    // Runs in every frame, after the timers, in the order of registration.
    void addStep(std::function<void(double seconds)> step, Life life);

    void deliver();
    void frame();
    // Runs as many frames as this much real time asks for, at most four: a late program drops the rest.
    void advance(double realSeconds);

    std::uint32_t frameNumber() const { return number; }
    std::uint32_t birth() const { return number; }

private:
    struct DelayedCall {
        double delay;
        double passed;
        Callback callback;
        Life life;
    };
    struct Timer {
        TimerId id;
        double interval;
        double passed;
        std::uint32_t birth;
        bool cancelled;
        std::function<void(double)> callback;
        Life life;
    };
    struct Step {
        std::function<void(double)> run;
        Life life;
    };
    struct Answer {
        Callback callback;
        Life life;
    };

    void runDelayedCalls();
    void runTimers();

    std::deque<DelayedCall> delayedCalls;
    std::vector<std::shared_ptr<Timer>> timers;
    std::vector<Step> steps;
    std::vector<Answer> sources;
    std::deque<Answer> answers;
    std::uint32_t number = 0;
    TimerId lastTimer = 0;
    double owedTime = 0;
    bool ended = false;  // what is let go of at the end may still want to answer
};
