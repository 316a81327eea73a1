#pragma once

#include "role/figure_stage.hpp"
#include "role/page_panel.hpp"

// The wardrobe: every dress can be tried on; those that are the player's can be worn.
class AvatarPanel : public PagePanel {
public:
    explicit AvatarPanel(Session& session);

    void setParams(int opener) { from = opener; }
    bool goBack() override;

protected:
    void onEnter() override;
    void onOpened() override { session.guide.doGuide(); }
    void onNews() override {
        updateSelected();
        markWorn();
    }

private:
    static constexpr int slots = 18;
    // What it is opened with, when that is no dress.
    enum Opener { roleTab = 0, task = 1, loginDress = -1 };

    const ItemRow& chosen() const { return *dresses[size_t(index)]; }
    int placeOf(int dressId) const;
    void select(int place);
    void updateSelected();
    void markWorn();
    void onChange();
    void wear();
    void keepForEver();
    bool checkNeedEverButton(const std::optional<Dress>& own) const;

    std::vector<const ItemRow*> dresses;
    int from = roleTab;
    int index = 0;
    FigureStage figure{session, widget("stage")};
    ScrollView& scrollView = widget<ScrollView>("scrollView");
};
