#pragma once

#include "engine/ui/text_field.hpp"
#include "events/fair_panel.hpp"

// Gifts for those who know the code.
class AwardCDKey : public FairPanel {
public:
    explicit AwardCDKey(Session& session);

private:
    void redeem();
    void unpack(const Reply& reply);

    TextField& box = widget<TextField>("iv_edit");
    Node& gift = widget("gift");
};
