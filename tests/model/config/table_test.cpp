#include "config/table.hpp"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::FieldsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct SwordRow {
    int id = 0;
    std::string name;
    double weight = 1.5;
    ItemCount price;
    std::vector<ItemDrop> parts;

    static void fields(auto&& field) {
        field("id", &SwordRow::id);
        field("name", &SwordRow::name);
        field("weight", &SwordRow::weight);
        field("price", &SwordRow::price);
        field("parts", &SwordRow::parts);
    }
};

struct Reading {
    Table<SwordRow> swords;
    std::vector<std::string> faults;
    bool sound;
};

Reading readSwords(const std::string& text) {
    Reading result;
    TableFaults faults;
    result.sound = result.swords.read(text, "sword.tsv", faults);
    for (const TableFault& fault : faults) result.faults.push_back(fault.text());
    return result;
}

const std::string names = "id\tname\tweight\tprice\tparts\n";

TEST(Table, ReadsWhatDesignersAndSpreadsheetsWrite) {
    const Reading read = readSwords(
        "\xEF\xBB\xBF# Swords of the valley.\r\n"
        "name\tid\tparts\tprice\tweight\r\n"
        "寒铁剑\\n旧\t7\t10048_30_100|10121_1_-5\t1_500\t2.25\r\n"
        "\r\n"
        "木剑\t3\t\t\t\r\n");

    EXPECT_THAT(read.faults, IsEmpty());
    ASSERT_EQ(read.swords.getSize(), 2);
    const SwordRow& iron = *read.swords.getVarById(7);
    EXPECT_EQ(iron.name, "寒铁剑\n旧");
    EXPECT_EQ(iron.weight, 2.25);
    EXPECT_THAT(iron.price, FieldsAre(1, 500));
    EXPECT_THAT(iron.parts, ElementsAre(FieldsAre(10048, 30, 100), FieldsAre(10121, 1, -5)));
    const SwordRow& wood = *read.swords.getVarByIndex(2);
    EXPECT_EQ(wood.weight, 1.5) << "an empty cell leaves the default";
    EXPECT_THAT(wood.parts, IsEmpty());
}

TEST(Table, ReportsEachFaultWithItsPlace) {
    struct Case {
        std::string text;
        std::string fault;
    };
    for (const auto& [text, fault] : std::vector<Case>{
             {"", "sword.tsv: the table has no rows"},
             {names, "sword.tsv: the table has no rows"},
             {"id\tname\tweight\tprice\n1\t剑\t1\t1_1\n", "sword.tsv:1, column parts: the column is missing"},
             {"id\tname\tweight\tprice\tparts\tedge\n1\t剑\t1\t1_1\t\t9\n",
              "sword.tsv:1, column edge: no such column"},
             {names + "# one\n1\t剑\t1\n", "sword.tsv:3: \"1\": 3 cells instead of 5"},
             {names + "1\t剑\theavy\t\t\n",
              "sword.tsv:2, column weight: \"heavy\": not a value of this column"},
             {names + "1.5\t剑\t\t\t\n", "sword.tsv:2, column id: \"1.5\": not a value of this column"},
             {names + "1\t剑\t\t1_2_3\t\n",
              "sword.tsv:2, column price: \"1_2_3\": not a value of this column"},
             {names + "1\t剑\t\t\t1_2_3|\n",
              "sword.tsv:2, column parts: \"1_2_3|\": not a value of this column"},
             {names + "99999999999\t剑\t\t\t\n", "column id: \"99999999999\": not a value of this column"},
             {names + "\t剑\t\t\t\n", "sword.tsv:2: a row without a key"},
             {names + "1\t剑\t\t\t\n1\t刀\t\t\t\n", "sword.tsv:3: \"1\": the key is taken by an earlier row"},
         }) {
        const Reading read = readSwords(text);
        EXPECT_FALSE(read.sound) << text;
        EXPECT_THAT(read.faults, testing::Contains(HasSubstr(fault))) << text;
    }
}

}  // namespace
