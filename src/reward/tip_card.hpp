#pragma once

#include "shell/base_ui.hpp"

// A card over the running scene that fades in, and out again where it is touched.
class TipCard : public BaseUI {
protected:
    struct Style {
        int z;
        float fadeIn, fadeOut;  // seconds
        bool swallows = true;   // else a touch also reaches what lies below
    };

    TipCard(Session& session, const std::string& layout, const Style& style);

    bool covers() const override { return style.swallows; }
    void onEnter() override;
    void runOutAnim(const std::function<void()>& ended) override;

private:
    const Style style;
};
