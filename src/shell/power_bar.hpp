#pragma once

#include "shell/base_ui.hpp"
#include "shell/purse.hpp"

// The line with energy, silver and ingots over screens that cost some. It lies at the top of whatever holds
// it.
class PowerBar : public BaseUI {
public:
    explicit PowerBar(Session& session)
        : BaseUI(session, "PowerTitleBar"),
          purse(add(make<Purse>(session,
                                Purse::Labels{widget<Label>("tiliTxt"), widget<Label>("time_box"),
                                              widget<Label>("jinbi_box"), widget<Label>("yuanbao_box")}))) {}

    void updateView() { purse.update(); }

private:
    Purse& purse;
};
