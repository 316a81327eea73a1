#pragma once

#include "data/trade_rules.hpp"
#include "engine/ui/text_field.hpp"
#include "shell/base_dialog.hpp"

// What the player asks for his goods, and of whom.
class TradePriceSetting : public BaseDialog {
public:
    TradePriceSetting(Session& session, const Goods& goods);

private:
    struct Currency;
    static const Currency currencies[2];

    void choose(const Currency& kind);
    std::int64_t price() const;
    void warn(const char* text, Label& limit);
    void sell();

    const Goods goods;
    const Currency* currency = nullptr;
    std::int64_t least = 0, most = 0;
    std::string buyer;  // his id; empty: anybody
    TextField& box = widget<TextField>("price_bg");
    Label &leastTxt = widget<Label>("minTxt"), &mostTxt = widget<Label>("maxTxt");
};
