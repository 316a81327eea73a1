#include "dialog/dialog_ask.hpp"
#include "dialog/dialog_bubble.hpp"
#include "dialog/dialog_help.hpp"
#include "doors/talk.hpp"
#include "shots/shots.hpp"

template <class Dialog, class... Args>
static auto opens(Args... args) {
    return [=](Session& session, Scene&) { session.panels.popUIToRoot<Dialog>(args...); };
}

std::vector<Shot> dialogShots() {
    const std::function<void()> nothing;
    return {
        {"ask", opens<DialogAsk>("Friend_2")},
        {"ask_long",
         opens<DialogAsk>(
             "此次洗炼将花费20元宝，原有的特殊属性会被新的属性替换，替换之后再也找不回来。道友当真要替换"
             "吗？若是舍不得，不妨先将原有的属性保留，改日再来洗炼。")},
        {"ask_leave", opens<DialogAsk>("End_1")},
        {"help", opens<DialogHelp>("mining_help")},
        {"help_long", opens<DialogHelp>("Help_party_war")},
        {"msg_menu",
         [](Session& session, Scene&) {
             session.model.marks.needUpdateMsgNews = true;
             session.panels.showMainPanel(Doors::MsgMenu);
         }},
        {"bubble", opens<DialogBubble>("完美泡泡，将得到承星石x2", nothing, nothing)},
    };
}
