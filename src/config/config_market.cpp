#include "config/config_market.hpp"

const TradeEquipRow* ConfigTradeEquip::getVarByLevelAndImprove(int level, int improveLevel) const {
    return first(
        [&](const TradeEquipRow& row) { return row.level == level && row.improve_level == improveLevel; });
}
