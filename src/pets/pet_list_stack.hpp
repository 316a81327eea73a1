#pragma once

#include "pets/pet_tab.hpp"
#include "shell/record_list.hpp"

// All pets, a row for each place that the player has for them. Another place can be bought, and new pets are
// called from here.
class PetListStack : public PetTab {
public:
    explicit PetListStack(Session& session);

protected:
    void onEnter() override;
    void begin() override;

private:
    struct Place {
        int id;      // of its pet; else below 0
        int number;  // from 1
    };

    std::vector<const Place*> allPlaces();
    void update(bool appears = false);
    void showPlace(const Place& place, Node& row);
    void showEmpty(const Place& place, Node& row);
    void tap(const Place& place);
    void placeBought();

    ListView& list = widget<ListView>("ListView");
    std::vector<Place> places;
    RecordList<&Place::id> rows{list, [this] { return allPlaces(); },
                                [this](const Place& place, Node& row) { showPlace(place, row); }};
};
