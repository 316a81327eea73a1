#include "talk/chat_channels.hpp"

#include "doors/talk.hpp"
#include "net/cmd/chat.hpp"
#include "shell/rich_label.hpp"

static constexpr ChatChannel world{.layout = "ChatWorld",
                                   .fetch = Cmd::GET_PUB_MEG,
                                   .send = Cmd::SEND_PUB_MEG,
                                   .typeId = 0,
                                   .waits = true,
                                   .lines = &TalkData::talkPublicData,
                                   .cursor = &TalkData::oldTimePublic};
static constexpr ChatChannel party{.layout = "ChatParty",
                                   .fetch = Cmd::GET_MEG,
                                   .send = Cmd::SEND_TONG_MEG,
                                   .typeId = 11,
                                   .lines = &TalkData::chatPartyData,
                                   .cursor = &TalkData::oldTimeParty};
static constexpr ChatChannel conversation{
    .layout = "ChatOther", .fetch = Cmd::GET_ONE_PRI_MEG, .send = Cmd::SEND_PRI_MEG, .typeId = 3};

ChatWorld::ChatWorld(Session& session) : ChatView(session, world) {
    onClick("btn_switch", [this] {
        if (!this->session.model.playerData.isInParty())
            return this->session.tips.show(this->session.getText("Talk_no_party"));
        switchTo(Doors::ChatParty);
    });
}

ChatParty::ChatParty(Session& session) : ChatView(session, party) {
    onClick("btn_switch", [this] { switchTo(Doors::ChatWorld); });
    on(ModelEvent::PROPOTY_STATE_CHANGE, [this] {
        if (!this->session.model.playerData.isInParty()) close();
    });
}

ChatOther::ChatOther(Session& session, const std::string& playerId, const std::string& name, int sex)
    : ChatView(session, conversation, playerId) {
    const char* title = sex == GameConst::PLAYER_MALE ? "Talk_2" : "Talk_3";
    widget("iv_name_bg")
        .add(make<RichLabel>(session.getText(title, plainText(name)), 26))
        .setEdges({.centerX = 0, .centerY = 0});
}
