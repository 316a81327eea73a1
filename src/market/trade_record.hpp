#pragma once

#include "shell/base_list.hpp"

// The market's log: who bought what of the player, and who keeps something for him.
class TradeRecord : public BaseList {
public:
    explicit TradeRecord(Session& session);

protected:
    void onEnter() override;
    void onNews() override { getRecordMsg(quietly()); }
    void refreshItem(int index, Node& row) override;

private:
    void getRecordMsg(NetRequest how = {});
    void show();
};
