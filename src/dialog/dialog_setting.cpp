#include "dialog/dialog_setting.hpp"

#include "dialog/dialog_ask.hpp"

using namespace actions;

struct DialogSetting::Setting {
    const char* row;
    bool (*isOn)(const Session& session);
    void (*set)(Session& session, bool on);
};

const DialogSetting::Setting DialogSetting::settings[] = {
    {"iv_music_x", [](const Session& session) { return !session.audio.isMusicStateOff(); },
     [](Session& session, bool on) { session.audio.setMusicStateOff(!on); }},
    {"iv_audio_x", [](const Session& session) { return !session.audio.isEffectStateOff(); },
     [](Session& session, bool on) { session.audio.setEffectStateOff(!on); }},
    {"iv_talk_x", [](const Session& session) { return session.model.homeTalkSwitch(); },
     [](Session& session, bool on) {
         session.model.saveHomeTalkSwitch(on);
         session.model.eventManager.call(Hub::updateHomeScene);
     }},
    {"iv_input_x", [](const Session& session) { return session.model.isOpenInput(); },
     [](Session& session, bool on) { session.model.saveIsOpenInput(on); }},
};

// The channels whose menu goes with this dialog, and those that sign the player out themselves.
static bool hasMenu(const Settings& settings) { return settings.PLATFORM == 4; }
static bool signsOut(const Settings& settings) { return settings.PLATFORM >= 14 && settings.PLATFORM <= 16; }

DialogSetting::DialogSetting(Session& session) : BaseDialog(session, "DialogSetting") {
    for (const Setting& setting : settings) showSwitch(setting);
    const auto leaveOut = [this](const char* name) {
        Node& row = widget(name);
        row.setVisible(false);
        window.setSize({window.size().width, window.size().height - row.size().height - 8});
    };
    const bool typesOneWay =
        engine().bridge->hasKeyboard() || ServerType(session.settings.SERVER_TYPE) == ServerType::ios;
    if (typesOneWay) leaveOut("iv_input_x");
    if (session.settings.playerGroup.empty()) leaveOut("iv_qq_x");
    widget<Label>("tx_qq").setText(session.settings.playerGroup);
    widget<Label>("tx_djfz_x").setText(session.getText("Setting_1"));
    onClick("iv_qq_x", [this] { engine().bridge->setClipText(this->session.settings.playerGroup); });
    onClick("btn_out", [this] { open<DialogAsk>("Logout_1", [this] { logout(); }); });
    onClick("btn_back", [this] { close(); });
    onClick("btn_close", [this] { close(); });
}

void DialogSetting::showSwitch(const Setting& setting) {
    Node& row = widget(setting.row);
    auto& box = widget<CheckBox>(row, "switch");
    Node& knob = widget(row, "knob");
    const Vec2 off = knob.position(), on = off + Vec2{box.size().width - knob.size().width, 0};
    const bool isOn = setting.isOn(session);
    box.setSelected(isOn);
    knob.setPosition(isOn ? on : off);
    box.onChange([this, &setting, &knob, off, on](bool selected) {
        knob.stopActions();
        knob.run(moveTo(0.12f, selected ? on : off));
        if (setting.isOn(session) != selected) setting.set(session, selected);
    });
}

void DialogSetting::onEnter() {
    BaseDialog::onEnter();
    if (hasMenu(session.settings)) engine().bridge->switchMenuMode(1);
}

void DialogSetting::onExit() {
    if (hasMenu(session.settings)) engine().bridge->switchMenuMode(2);
}

void DialogSetting::logout() {
    const bool channelToo = signsOut(session.settings);
    if (session.program.logout) session.program.logout();
    if (channelToo) engine().bridge->logout();
}
