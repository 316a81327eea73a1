#include "config/tables.hpp"

#include <gmock/gmock.h>

#include "config/config_activity.hpp"
#include "config/config_equipment.hpp"
#include "config/config_idle.hpp"
#include "config/config_item.hpp"
#include "config/config_market.hpp"
#include "config/config_pet.hpp"
#include "config/config_progress.hpp"
#include "config/config_shop.hpp"
#include "config/config_stage.hpp"
#include "config/config_vip.hpp"
#include "core/files.hpp"
#include "support/temporary_folder.hpp"

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::Field;
using testing::FieldsAre;
using testing::Gt;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class TablesTest : public testing::Test {
protected:
    Tables load() { return Tables(Files(PROJECT_FOLDER, writable.path), faults); }
    void patch(const std::string& name, const std::string& text) const {
        const auto folder = writable.path / Files::patchFolder / "config";
        std::filesystem::create_directories(folder);
        ASSERT_TRUE(writeWhole(folder / name, text));
    }

    TemporaryFolder writable;
    TableFaults faults;
};

template <class Row>
auto idsOf(const std::vector<const Row*>& rows) {
    std::vector<int> ids;
    for (const Row* row : rows) ids.push_back(row->id);
    return ids;
}

TEST_F(TablesTest, LookupsFindTheirRows) {
    const Tables tables = load();
    EXPECT_THAT(faults, IsEmpty());

    EXPECT_EQ(tables.item.getVarById(10001)->name, "春之霓裳");
    EXPECT_EQ(tables.item.getVarById(10000), nullptr);
    EXPECT_EQ(tables.itemType.getOrderById(24), 6);
    EXPECT_EQ(tables.itemType.getOrderById(22), std::nullopt);

    const ItemMakeRow* recipe = tables.itemMake.getVarByCustom(&ItemMakeRow::stone_id, 10125);
    EXPECT_EQ(recipe->item_id, 10065);
    EXPECT_EQ(recipe->money, 7000);
    EXPECT_THAT(recipe->material, ElementsAre(FieldsAre(10049, 2)));

    EXPECT_EQ(tables.reward.getVarByType(10034)->id, 1);
    EXPECT_EQ(tables.reward.getVarByType(4)->id, 10);
    EXPECT_THAT(tables.reward.getRewardsByStyle(99), IsEmpty());
    EXPECT_EQ(tables.goods.getVarByCustom(&GoodsRow::item_id, 10021)->id, 10001);

    EXPECT_EQ(tables.improve.getVarById(0), nullptr);
    EXPECT_THAT(*tables.wash.getVarById(45), FieldsAre(45, 10, "淬炼概率", 2, 5, 10, 10, 1080));
    EXPECT_EQ(tables.improveMaterial.getVarByIndex(37)->amount, 8);
    EXPECT_EQ(tables.arm.getVarByLevel(3)->m_name, "青铜剑");
    EXPECT_EQ(tables.arm.getVarByLevel(0), nullptr);

    for (const auto& [grow, tier] : std::vector<std::pair<int, std::optional<int>>>{
             {-1, {}}, {0, 1}, {29, 1}, {30, 2}, {89, 4}, {90, 5}, {99, 5}, {100, {}}})
        EXPECT_EQ(tables.petGrow.getIdByGrow(grow), tier) << grow;
    EXPECT_EQ(tables.petLevel.getVarByIndex(100)->exp, 280'000'000);
    EXPECT_EQ(tables.petLevel.getVarByIndex(101), nullptr);
    EXPECT_EQ(tables.tradePet.getVarByCustom(&TradePetRow::grow, 90)->gold, 1500);
    EXPECT_EQ(tables.tradeEquip.getVarByLevelAndImprove(7, 3)->gold, 660);
    EXPECT_EQ(tables.tradeEquip.getVarByLevelAndImprove(3, 0), nullptr);

    EXPECT_EQ(tables.skill.getVarByLevelAndType(2, 3)->id, 12002);
    EXPECT_EQ(tables.skill.getVarByLevelAndType(11, 1), nullptr);
    EXPECT_EQ(tables.jjc.getVarByStepType(5, 2)->win, 1000);
    EXPECT_EQ(tables.jjc.getVarByStepType(5, 1), nullptr);
    EXPECT_EQ(tables.alchemy.getVarByItemId(10015)->id, 6);
    EXPECT_EQ(tables.vip.getVarByLevel(0), nullptr);
}

TEST_F(TablesTest, TheMarketListsGoodEquipmentOfASlotByLevel) {
    const Tables tables = load();
    const std::vector<const ItemRow*> rings = tables.item.getSaleEquipsByPos(2);

    EXPECT_THAT(rings, SizeIs(Gt(1)));
    EXPECT_THAT(rings, Each(testing::Pointee(Field(&ItemRow::level, Gt(40)))));
    EXPECT_TRUE(
        std::is_sorted(rings.begin(), rings.end(), [](auto* a, auto* b) { return a->level < b->level; }));
    EXPECT_THAT(idsOf(tables.item.getSaleEquipsByPos(4)), ElementsAre(10315, 10319)) << "wings";
    EXPECT_THAT(tables.item.getSaleEquipsByPos(0), IsEmpty());
}

TEST_F(TablesTest, TheShopAndTheActivityCentreHaveAnOrderOfTheirOwn) {
    const Tables tables = load();
    EXPECT_EQ(tables.goods.getVarByIndex(1)->id, 10015);
    EXPECT_EQ(tables.goods.getVarByIndex(tables.goods.getSize())->id, 10012);
    EXPECT_EQ(tables.active.getVarByIndex(1)->id, 3);
}

TEST_F(TablesTest, APatchReplacesAWholeTableUnlessItIsDamaged) {
    patch("exchange.tsv", "id\titem_id\tmaterial\n9\t10043\t10311_5\n");
    patch("trade_pet.tsv", "id\tgrow\tgold\tmoney\n1\t70\tcheap\t1\n");
    patch("pet_grow.tsv", std::string("\x89PNG\r\n\0\0\x1a", 9));
    const Tables tables = load();

    EXPECT_THAT(idsOf(tables.exchange.all()), ElementsAre(9));
    EXPECT_EQ(tables.tradePet.getSize(), 30);
    EXPECT_EQ(tables.tradePet.getVarById(1)->gold, 1000);
    EXPECT_EQ(tables.petGrow.getSize(), 5);

    std::vector<std::string> texts;
    for (const TableFault& fault : faults) texts.push_back(fault.text());
    EXPECT_THAT(texts, Contains(HasSubstr("config/trade_pet.tsv:2, column gold: \"cheap\"")));
    EXPECT_THAT(texts, Contains(HasSubstr("config/pet_grow.tsv")));
    EXPECT_THAT(texts, Each(testing::Not(HasSubstr("exchange"))));
}

}  // namespace
