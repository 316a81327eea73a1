#pragma once

#include <functional>

#include "shell/base_dialog.hpp"

struct ItemRow;

// What the player looks for on the market. It outlives the game, as long as nobody else signs in.
struct SearchData {
    int mtype = 0;
    int type = 0;
    int goods = 0;  // a kind of equipment, or the growth of a pet: 4 violet, 5 orange

    void save(const Session& session) const;
    static std::optional<SearchData> read(const Session& session);
};

// Lets the player choose that.
class TradeSearch : public BaseDialog {
public:
    TradeSearch(Session& session, std::function<void(const SearchData& wanted)> chosen);

private:
    void chooseType(int type);
    void chooseGrade(int grade);
    void choosePlace(int place);
    void chooseEquip(int kind);
    void showEquips();
    void search(int currency);

    const std::function<void(const SearchData&)> chosen;
    const std::vector<Node*> types{&widget("equip_checkbox"), &widget("pet_checkbox")};
    const std::vector<Node*> places = widgets("equip_cb_", 4);
    const std::vector<Node*> tiles = widgets("tile", 2);
    std::vector<Node*> cells{&widget("cell")};
    std::vector<const ItemRow*> equips;  // of the chosen place
    int type = 0;
    int goods = 0;  // 0: nothing yet
};
