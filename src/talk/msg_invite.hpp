#pragma once

#include <map>

#include "talk/msg_list.hpp"

// What friends have asked for. Who agrees does it from here; what was answered keeps its stamp until the
// screen is left.
class MsgInvite : public MsgList {
public:
    explicit MsgInvite(Session& session);

protected:
    void onExit() override;

private:
    // What an invitation asks for: the medal on its card, and what agreeing does.
    struct Kind {
        Invitation asks;
        const char* medal;
        void (MsgInvite::*agree)(const Message& invitation);
    };
    static const Kind kinds[];

    void setTableCell(int index, Node& row) override;

    void practise(const Message& invitation);
    void visit(const Message& invitation);
    void stokeFire(const Message& invitation);
    void dig(const Message& invitation);
    void enterGuild(const Message& invitation);
    void refuseGuild(const Message& invitation);

    // Sends the answer; then the stamp falls.
    void answer(const Message& invitation, bool agrees, Cmd::Number command, const Json& message,
                std::function<void(const Reply&)> told = {});

    std::map<std::string, bool> answers;  // by invitation: whether he agreed
};
