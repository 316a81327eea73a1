#include "data/pet_rules.hpp"

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "support/device.hpp"

using namespace PetRules;
using testing::ElementsAre;

TEST(PetRules, EachUseHasItsPetsInItsOrder) {
    PetData pets;
    pets.initPets(parseJson(R"([
        {"id": 1, "level": 9, "grow": 20, "status": 1, "sl": 3}, {"id": 2, "level": 8, "grow": 25},
        {"id": 3, "level": 7, "grow": 10, "sl": 1}, {"id": 4, "level": 6, "grow": 75, "sl": 10},
        {"id": 5, "level": 5, "grow": 95, "sl": 14}, {"id": 6, "level": 4, "grow": 99, "sl": 20},
        {"id": 7, "level": 3, "grow": 89, "sl": 9}])"));
    const auto ids = [&](const Wish& wish) {
        std::vector<int> found;
        for (const Pet* pet : choose(pets, wish, gameTables().petGrow)) found.push_back(pet->id);
        return found;
    };
    EXPECT_THAT(ids({Use::merge}), ElementsAre(3, 2, 4, 7));
    EXPECT_THAT(ids({Use::star}), ElementsAre(5, 7, 4, 2, 1, 3));
    EXPECT_THAT(ids({Use::vice, 1, 2}), ElementsAre(3));
    EXPECT_THAT(ids({Use::vice, 5}), ElementsAre());
    EXPECT_THAT(ids({Use::gives}), ElementsAre(6, 5, 4, 7));
    EXPECT_THAT(ids({Use::takes}), ElementsAre(2));
    EXPECT_THAT(ids({Use::sale}), ElementsAre(6, 4));
}

TEST(PetRules, PricesFollowGrowthAndStars) {
    for (const auto& [growth, silver] : {std::pair(30, 250), {87, 2102}, {150, 6250}, {0, 0}})
        EXPECT_EQ(mergeCost(growth), silver);
    for (const auto& [star, grade] : {std::pair(0, 1), {1, 1}, {5, 1}, {6, 2}, {15, 3}, {16, 4}, {20, 4}})
        EXPECT_EQ(gradeOfStar(star), grade);
    const StarGain gain = starGain(89);
    EXPECT_EQ(std::tuple(gain.hp, gain.attack, gain.speed), std::tuple(633, 237, 158));
    EXPECT_EQ(starChance(*gameTables().petStar.getVarById(11), 30), 1100);
    EXPECT_EQ(std::pair(placePrice(6), placePrice(20)), std::pair(10, 10000));
}
