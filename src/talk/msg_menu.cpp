#include "talk/msg_menu.hpp"

#include "doors/talk.hpp"
#include "shell/anim_utils.hpp"
#include "shell/press.hpp"
#include "shell/waiting.hpp"

using namespace actions;

struct Entry {
    const char* button;
    Waiting::MessageRoom room;
};

static constexpr Entry entries[] = {
    {"iv_world", {Doors::ChatWorld, nullptr}},  // it always has something new
    {"iv_other", Waiting::privateTalk},
    {"iv_invite", Waiting::invitations},
    {"iv_news", Waiting::news},
};

MsgMenu::MsgMenu(Session& session) : BaseUI(session, "MsgMenu") {
    for (const Entry& entry : entries)
        onPress(widget(entry.button), rowPress, [this, &room = entry.room] {
            if (!open(room.door)) return;
            if (room.isNew) this->session.model.marks.*room.isNew = false;
            updateMarks();
            this->session.model.eventManager.call(Hub::updateHomeScene);
        });
    on(Hub::updateTalkMenu, [this](int) { updateMarks(); });
}

void MsgMenu::onEnter() {
    BaseUI::onEnter();
    updateMarks();
    float wait = 0;
    for (const Entry& entry : entries) {
        Node& button = widget(entry.button);
        button.setPosition(button.position() + Vec2{600, 0});
        button.run(sequence(delay(wait), moveBy(0.15f, {-600, 0})));
        wait += 0.03f;
    }
}

void MsgMenu::updateMarks() {
    for (const Entry& entry : entries) {
        if (!entry.room.isNew) continue;
        Node& mark = widget(widget(entry.button), "iv_new");
        if (Waiting::messages(session, entry.room))
            AnimUtils::showNewAnim(mark);
        else
            AnimUtils::hideBallAnim(mark);
    }
}
