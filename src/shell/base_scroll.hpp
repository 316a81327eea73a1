#pragma once

#include "shell/base_ui.hpp"

// A window on a scroll that unrolls between its two rods. A tap beside it rolls it up again.
class BaseScroll : public BaseUI {
protected:
    struct Look {
        Size paper = {432, 480};  // unrolled
        Size rod = {60, 325};
    };
    // The layout is what stands on the paper.
    BaseScroll(Session& session, const std::string& layout, const Look& look);

    void onEnter() override;
    void runOutAnim(const std::function<void()>& ended) override;
    virtual void onOpened() {}  // it lies open

private:
    const Look look;
    Node* paper;  // as much of it as is unrolled
    Node* rods[2];
};
