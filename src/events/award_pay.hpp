#pragma once

#include "events/fair_panel.hpp"

// The gift for the first recharge.
class AwardPay : public FairPanel {
public:
    explicit AwardPay(Session& session);

private:
    void onEnter() override;
};
