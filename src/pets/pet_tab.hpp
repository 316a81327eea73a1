#pragma once

#include "doors/pets.hpp"
#include "shell/base_ui.hpp"
#include "shell/effects.hpp"
#include "shell/while_shown.hpp"

// A page of the pet screen. Each time the player turns to it, it begins anew; when he leaves, what plays or
// is awaited ends.
class PetTab : public BaseUI {
protected:
    using BaseUI::BaseUI;

    virtual void begin() = 0;

    void onEnter() override;

    void tell(std::string_view key) { session.tips.show(session.getText(key)); }
    const Pet* pet(int id) const { return session.model.pets.getPetById(id); }
    // Whether the player has any pet of that use.
    bool has(const PetRules::Wish& wish) const;
    // Lets him choose one, or for a merge up to three, of which some may be `ticked` already.
    void choose(const PetRules::Wish& wish, std::function<void(const std::vector<int>& ids)> chosen,
                std::vector<int> ticked = {});
    // The shop's window for star stones.
    void buyStones(std::function<void()> bought);

    // A slot with the parts "pet" and "empty".
    void showSlot(Node& slot, const Pet* pet);
    // How many of the needed stones the player has.
    void showStones(Label& label, int needed);

    // Plays once, then goes on.
    Armature& play(const GameConst::Animation& animation, const std::string& movement, Vec2 worldPlace,
                   std::function<void()> then);
};
