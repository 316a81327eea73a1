#include "chat/msg_menu.hpp"

#include "shell/anim_utils.hpp"
#include "shell/doors.hpp"
#include "shell/press.hpp"

using namespace actions;

struct Entry {
    const char* button;
    Door<> door;
    bool Marks::*isNew;  // none for the world, which always has something new
};

static constexpr Entry entries[] = {
    {"iv_world", Doors::ChatWorld, nullptr},
    {"iv_other", Doors::ChatList, &Marks::needUpdateTalkPrivate},
    {"iv_invite", Doors::MsgInvite, &Marks::needUpdateMsgInvite},
    {"iv_news", Doors::MsgNews, &Marks::needUpdateMsgNews},
};

MsgMenu::MsgMenu(Session& session) : BaseUI(session, "MsgMenu") {
    for (const Entry& entry : entries)
        onPress(widget(entry.button), rowPress, [this, &entry] {
            if (!open(entry.door)) return;
            if (entry.isNew) this->session.model.marks.*entry.isNew = false;
            updateMarks();
            this->session.model.eventManager.call("updateHomeScene");
        });
    on("updateTalkMenu", [this] { updateMarks(); });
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
        if (!entry.isNew) continue;
        Node& mark = widget(widget(entry.button), "iv_new");
        if (session.model.marks.*entry.isNew)
            AnimUtils::showNewAnim(mark);
        else
            AnimUtils::hideBallAnim(mark);
    }
}
