#pragma once

#include <functional>
#include <map>

#include "shell/session.hpp"

// What somebody wears and what it is good for: six slots, a view that tells about the chosen one, and the
// values that all of it comes to. The player's own panel and the cards of others have the same widgets for
// it.
class EquipStack {
public:
    enum Slot { weapon = 1, dress, pets, necklace, ring, bracelet, wing };

    // `root` holds the widgets. A tap on a slot only tells which one it was.
    EquipStack(const Session& session, const PlayerData& player, Node& root,
               std::function<void(int slot)> tapped);

    // Draws anew what the player's record says.
    void update();
    // Tells about a slot, or about the weapon where nothing is worn there. The wings have none: only their
    // view shows.
    void select(int slot);
    int selected() const { return selectIndex; }
    // The equipment in a slot from the necklace on, if there is any.
    const Item* worn(int slot) const { return player.getEquipByPos(slot - pets); }
    // The values of a pet in place of the player's, until the next choice.
    void showPetValues(const Pet& pet);

private:
    bool isOwn() const { return &player == &session.model.playerData; }
    void updateSlots();
    void updateValues();
    void updateArmView(Node& view) const;
    void updateDressView(Node& view) const;
    void updatePetView(Node& view) const;
    void updateOrnaments(Node& view) const;

    const Session& session;
    const PlayerData& player;
    Node& root;
    int selectIndex = weapon;
    std::map<std::string, double> shownGains;  // of the player's values
};

// What a dress adds, as "生命" and "+200". With several values the last one counts.
struct DressGain {
    std::string title, value;
};
DressGain dressGain(const ItemRow& dress, const ConfigLanguage& texts);
