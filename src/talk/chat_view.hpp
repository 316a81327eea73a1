#pragma once

#include "shell/base_ui.hpp"
#include "talk/chat_input.hpp"
#include "talk/chat_voice.hpp"

// What differs between the chats.
struct ChatChannel {
    const char* layout;
    Cmd::Number fetch, send;
    int typeId;
    bool waits = false;  // between two texts
    // Where its lines are kept; without these it is the conversation with one other player.
    CachedList<Message> TalkData::*lines = nullptr;
    std::int64_t TalkData::*cursor = nullptr;
};

// A chat: what was said, oldest first, and a line to write or speak in. Only the rows in view exist.
class ChatView : public BaseUI {
protected:
    // `otherId` is the partner of a conversation.
    ChatView(Session& session, const ChatChannel& channel, std::string otherId = "");

    // Another chat takes its place.
    void switchTo(const Door<>& other);

    void onEnter() override;
    void onExit() override;
    void runOutAnim(const std::function<void()>& ended) override;  // the rows slide out

private:
    CachedList<Message>& lines() const;
    int count() const { return int(lines().size()); }
    float rowLength(int index) const;
    NodeRef rowAt(int index, NodeRef used);
    void redraw();

    Json request() const;
    void initData();
    void poll();
    void showNew(bool follows);

    void onSendClick();
    void send(const std::string& content, int kind, const std::function<void()>& sent = {});
    void checkCountdown();
    void onEmoticonsClick();
    void showLinesFrom(float height);

    const ChatChannel& channel;
    const std::string otherId;
    int known;  // lines that are in the list
    int shown;  // the first that the player has not seen yet
    bool isSending = false;

    TableView& tableView = widget<TableView>("tableView");
    const NodeRef rowModel = widget("li_item").shared_from_this();
    Button& sendButton = widget<Button>("btn_send");
    Bar& countdown = widget<Bar>("iv_wait");
    std::weak_ptr<BaseUI> emoticons;

    ChatInput input{session, widget<TextField>("editBox"), [this] { onSendClick(); }};
    VoicePlayer player{session, [this] { redraw(); }};
    VoiceRecorder recorder{session, widget("btn_record"), widget("ly_record"), player,
                           [this](const std::string& content) { send(content, Message::voice); }};
};
