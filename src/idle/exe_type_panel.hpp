#pragma once

#include "config/config_progress.hpp"
#include "data/person.hpp"
#include "shell/base_scroll.hpp"

// How long to practise, alone or with a partner. A tap begins it.
class ExeTypePanel : public BaseScroll {
public:
    // The invitation that it answers, if it does; `started` runs when the practice has begun.
    ExeTypePanel(Session& session, Person partner, std::string invitation = {},
                 std::function<void()> started = {});

    std::function<void()> declined;  // closed without a choice

protected:
    void onOpened() override;
    void onClosed() override;

private:
    void choose(const SuckRow& kind);
    void begin(const SuckRow& kind, int energy, int gold);

    const Person partner;
    const std::string invitation;
    const std::function<void()> started;
};
