#pragma once

#include <functional>
#include <memory>

#include "core/loop.hpp"

// Goes on once when the last of several running parts has ended:
//
//     Join join(engine().loop, [this] { nextRound(); }, *this);
//     attacker.run(sequence(moveBy(0.2f, way), call(join.part())));
//     flash.onComplete(join.part());
//
// A part also ends when nobody can call it any more: its action was stopped, its figure removed. So a lost
// callback never holds the others up. Without any part it goes on by itself. Silent when its owner is gone.
class Join {
public:
    Join(Loop& loop, Loop::Callback then, Life life)
        : rest(std::make_shared<Rest>(loop, std::move(then), std::move(life))) {}

    // To be called at the end of a part, with whatever values the caller has to tell.
    class Part {
    public:
        explicit Part(std::shared_ptr<void> rest)
            : hold(std::make_shared<std::shared_ptr<void>>(std::move(rest))) {}
        void operator()(auto&&...) const { hold->reset(); }
        // One more, for what this one starts while it runs.
        Part part() const { return Part(*hold); }

    private:
        std::shared_ptr<std::shared_ptr<void>> hold;  // shared by the copies that std::function makes
    };
    Part part() const { return Part(rest); }

private:
    // Held by the join itself and by every part that runs. The last one to let go may do so in the middle of
    // a removal, so what follows waits until that is complete.
    struct Rest {
        Loop& loop;
        Loop::Callback then;
        Life life;

        Rest(Loop& loop, Loop::Callback then, Life life)
            : loop(loop), then(std::move(then)), life(std::move(life)) {}
        Rest(const Rest&) = delete;
        Rest& operator=(const Rest&) = delete;
        ~Rest() { loop.answer(std::move(then), std::move(life)); }
    };

    std::shared_ptr<Rest> rest;
};
