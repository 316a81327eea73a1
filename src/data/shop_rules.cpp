#include "data/shop_rules.hpp"

#include "config/config_item.hpp"
#include "config/config_shop.hpp"

int ShopRules::dressGold(const ItemRow& dress, const ConfigGoods& goods) {
    const GoodsRow* offer = goods.getVarByCustom(&GoodsRow::item_id, dress.id);
    return offer && offer->is_sell ? offer->gold : dress.gold;
}
