#pragma once

#include "talk/msg_list.hpp"

// The private conversations, each with its last words. A tap goes on with one.
class ChatList : public MsgList {
public:
    explicit ChatList(Session& session);

private:
    void setTableCell(int index, Node& row) override;
    void openTalk(const Person& partner);
    void deleteTalk(const std::string& partnerId);
};
