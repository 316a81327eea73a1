#pragma once

#include "shell/base_dialog.hpp"
#include "shell/reward.hpp"

// A dialog that buys, exchanges or sells.
class DialogTrade : public BaseDialog {
protected:
    using Closed = std::function<void()>;  // runs whenever the dialog has closed

    // What is asked of the server, and what the player sees and hears of it. At first what the shop does.
    struct Trade {
        Cmd::Number command;
        const char* idField = "itemId";
        const char* coin = "ui/ui_res/shangcheng_goumai_yuanbao";
        const char* button = "ui/ui_res/gongyong_anniuzi_goumai";
        const char* done = "Buy_3";
        bool tellsPrice = false;  // that text does
        // For too light a purse; without a text a panel tells where to get more of what is lacking.
        const char* tooLittle = nullptr;
        int lack = GameConst::LEACK_TYPE_GOLD;
        // What the reply leaves to the client.
        void (*settle)(Session& session, int id, int number, const Json& answer) = nullptr;
    };

    DialogTrade(Session& session, const std::string& layout, const Trade& trade, Closed closed);

    // Pays this from that purse, closes, and hands over what the player gets.
    void deal(int id, int number, std::int64_t price, std::int64_t purse, const Reward& gain);

private:
    const Trade trade;
};
