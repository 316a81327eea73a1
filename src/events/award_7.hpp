#pragma once

#include "events/fair_panel.hpp"
#include "reward/login_days.hpp"

// Seven days of signing in, each with its award and a lantern over the fair.
class Award7 : public FairPanel {
public:
    explicit Award7(Session& session);

private:
    void onOpened() override;
    void onNews() override {
        days.refresh();
        lightLamps();
    }
    void lightLamps();
    void flare();

    LoginDays days{session, widget<ListView>("listView"), [] {}};
};
