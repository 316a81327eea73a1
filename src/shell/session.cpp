#include "shell/session.hpp"

#include "config/table.hpp"
#include "core/log.hpp"
#include "data/game_const.hpp"
#include "dialog/dialog_ask.hpp"
#include "doors/dialog.hpp"
#include "doors/role.hpp"
#include "reward/tip_task.hpp"
#include "shell/anim_utils.hpp"
#include "shell/game_scene.hpp"

// Shows and does what the road to the server asks for.
class Session::RoadScreen : public NetScreen {
public:
    explicit RoadScreen(Session& session) : session(session) {}

    void showBusy(double delay) override { session.loading.show(delay); }
    void closeBusy() override { session.loading.close(); }
    void requestFailed(bool refused) override { session.guide.requestFailed(refused); }
    void showAlert(NetAlert alert) override {
        session.alert.show(session.getText(alert.text),
                           {.size = {float(alert.width), float(alert.height)},
                            .yesLabel = alert.relogin ? Alert::reloginStr : Alert::yesStr,
                            .yesCallBack =
                                [&session = session, confirmed = std::move(alert.confirmed)] {
                                    session.alert.close();
                                    if (confirmed) confirmed();
                                },
                            .removeNoBtn = true});
    }
    void showNotice(const std::string& text) override { session.notices.push(text); }
    void showPlayerCard(const OtherPlayer& player) override {
        session.panels.popUIToRoot(Doors::RoleInfo, std::make_shared<const OtherPlayer>(player));
    }
    void showEnergyLack() override { session.panels.showLackPanel(GameConst::LEACK_TYPE_TILI); }
    void exitBattle() override {
        if (GameScene* scene = gameScene()) scene->exitBattle();
    }
    void logout() override {
        if (session.program.logout) session.program.logout();
    }
    std::string location() const override { return engine().bridge->getLocation(); }

private:
    Session& session;
};

static Tables readTables() {
    TableFaults faults;
    Tables tables(engine().files, faults);
    for (const TableFault& fault : faults) Log::warnOnce("{}", fault.text());
    return tables;
}

Session::Session(const Program& program)
    : program(program),
      settings(program.settings),
      tables(readTables()),
      model(tables, engine().files.writable, engine().keys, engine().deviceKeys, program.clock),
      audio(*engine().sound, engine().device),
      loading(armatures),
      urls(settings.server, model.identity.serverId),
      http(*engine().http),
      road(std::make_unique<RoadScreen>(*this)),
      net(model, http, engine().loop, program.clock, *road),
      gateway({.type = ServerType(settings.SERVER_TYPE), .selectVisible = settings.SERVER_SELECT_VISIBLE},
              urls, http, model, *road),
      avatars(model, net, tips),
      panels(*this),
      guide(*this) {
    model.events.listen(
        ModelEvent::actionTip, [this](const std::string& text) { tips.show(text); }, *this);
    model.events.listen(
        ModelEvent::question,
        [this](const std::string& text, const std::function<void()>& yes) {
            panels.popUIToRoot<DialogAsk>(text, yes);
        },
        *this);
    model.events.listen(
        ModelEvent::taskProgress, [this](const Task* task) { TipTask::show(*this, *task); }, *this);
    model.events.listen(
        ModelEvent::taskOver, [this](const Task*) { AnimUtils::showTaskOverAnim(armatures); }, *this);
    model.events.listen(
        ModelEvent::levelUp, [this](int level) { celebrateLevel(level); }, *this);
    engine().loop.schedule(
        1, [this](double) { model.checkDress(); }, *this);
}

Session::~Session() {
    // Screens go before the session that they were made with.
    const auto* scene = dynamic_cast<GameScene*>(engine().director.runningScene());
    if (!scene || &scene->session != this) return;
    engine().director.restart(make<Scene>());
    engine().stage.endFrame();
}

void Session::celebrateLevel(int level) {
    lock.lockScreen(*this);
    AnimUtils::showLevelUpAnim(armatures, [this, level] {
        lock.unlockScreen();
        // Every fifth level is worth telling friends.
        if (level % 5 == 0 && panels.exists(Doors::DialogShare))
            panels.popUIToRoot(Doors::DialogShare, GameConst::SHARE_LEVEL_UP, level, {});
    });
}

void Session::signOut() {
    engine().bridge->loginOut();
    net.stopBeatHeart();
    http.end();
}

void Session::exitGame() {
    // What closing clouds hide is on its way.
    if (loading.isShown() || clouds.isShown()) return;
    if (auto* question = panels.getUIInRoot<DialogAsk>()) return question->close();
    if (!guide.inGuide() && panels.onBackKey()) return;
    // Some channels ask by themselves, others want to be told.
    if (settings.PLATFORM == 16 || settings.PLATFORM_SDK == 38) return engine().bridge->exit();
    const bool channelExits = settings.PLATFORM == 11 || settings.PLATFORM == 12;
    panels.popUIToRoot<DialogAsk>("End_1", [channelExits] {
        if (channelExits)
            engine().bridge->exit();
        else
            engine().director.end();
    });
}
