#pragma once

#include "pets/pet_stage.hpp"
#include "pets/skill_view.hpp"
#include "shell/base_layer.hpp"

// A pet to be looked at, sent into fights and set free. The lower half turns over to where its skills are
// washed.
class PetInfoPage : public BaseLayer {
public:
    PetInfoPage(Session& session, int petId);

protected:
    void onEnter() override;
    void onExit() override;
    void comeIn() override;
    void runOutAnim(const std::function<void()>& ended) override;
    void onOpened() override { session.guide.doGuide(); }
    void onNews() override {
        if (!isGone()) update();
    }

private:
    bool isGone() const { return !session.model.pets.getPetById(pet.id); }
    void update();
    void showExp();
    void showPlace();
    void showWash();
    void turnOver();
    void pay(bool withSilver);

    void fight();
    void setPlace(int place);
    void wash();
    void sendWash();
    void learn();

    Pet pet;  // as it was last seen: it may be gone while the page leaves
    Node& card = widget("bg");
    Node& info = widget("infoLayer");
    Node& washing = widget("washLayer");
    CheckBox& gold = widget<CheckBox>("goldCheckBox");
    CheckBox& silver = widget<CheckBox>("moneyCheckBox");
    PetStage stage{session, widget("stage")};
    SkillView skills{session, info}, washed{session, washing};
};
