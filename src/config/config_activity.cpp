#include "config/config_activity.hpp"

namespace {

// Some activities are over for a player who has claimed all they hold.
bool isComplete(int id, const ActivityState& state) {
    switch (id) {
    case 1: return state.haveGift(301) && state.haveGift(302) && state.haveGift(303) && state.haveGift(304);
    case 2: return state.haveGift(401);
    case 5: return state.haveGift(15);
    default: return false;
    }
}

}  // namespace

std::vector<const ActiveRow*> ConfigActive::getInTimeActivity(const ActivityState& state) const {
    std::vector<const ActiveRow*> list = every([&](const ActiveRow& row) {
        return !row.show && state.isRunning(row) && !isComplete(row.id, state);
    });
    std::stable_partition(list.begin(), list.end(),
                          [&](const ActiveRow* row) { return state.checkCanGetById(row->id); });
    return list;
}

std::vector<const PayRow*> ConfigPay::getNoGiftTable(bool cardRuns, bool storeSellsAll) const {
    constexpr int card = 1, dearest = 500;
    return every([&](const PayRow& row) {
        if (row.id == card) return !cardRuns && storeSellsAll;
        return row.price <= dearest || storeSellsAll;
    });
}
