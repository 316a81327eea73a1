#pragma once

#include "config/table.hpp"

struct TradePetRow {
    int id = 0;
    int grow = 0;
    int gold = 0;
    int money = 0;

    static void fields(auto&& field) {
        field("id", &TradePetRow::id);
        field("grow", &TradePetRow::grow);
        field("gold", &TradePetRow::gold);
        field("money", &TradePetRow::money);
    }
};

// The lowest prices of pets on the market, by growth.
class ConfigTradePet : public Table<TradePetRow> {};

struct TradeEquipRow {
    int id = 0;
    int level = 0;  // step of the equipment level
    int improve_level = 0;
    int gold = 0;
    int money = 0;

    static void fields(auto&& field) {
        field("id", &TradeEquipRow::id);
        field("level", &TradeEquipRow::level);
        field("improve_level", &TradeEquipRow::improve_level);
        field("gold", &TradeEquipRow::gold);
        field("money", &TradeEquipRow::money);
    }
};

// A grid of equipment prices.
class ConfigTradeEquip : public Table<TradeEquipRow> {
public:
    const TradeEquipRow* getVarByLevelAndImprove(int level, int improveLevel) const;
};
