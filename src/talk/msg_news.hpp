#pragma once

#include "talk/msg_list.hpp"

// What has happened around the player's home. Gifts are taken from here.
class MsgNews : public MsgList {
public:
    explicit MsgNews(Session& session);

private:
    void setTableCell(int index, Node& row) override;
    void takeGift(const Message& gift);
    void showGift(const Message& gift);
};
