#include "shell/session.hpp"

#include "core/log.hpp"
#include "shell/base_ui.hpp"

// Shows and does what the road to the server asks for.
class Session::RoadScreen : public NetScreen {
public:
    explicit RoadScreen(Session& session) : session(session) {}

    void showBusy(double) override {}
    void closeBusy() override {}
    void showAlert(NetAlert) override {}
    void showNotice(const std::string&) override {}
    void showPlayerCard(const OtherPlayer&) override {}
    void showEnergyLack() override {}
    void exitBattle() override {}
    void logout() override {
        if (session.program.logout) session.program.logout();
    }
    std::string location() const override { return "0_0|0"; }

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
      model(tables, engine().files.writable, engine().keys, program.clock),
      urls(settings.server, model.identity.serverId),
      http(*engine().http),
      road(std::make_unique<RoadScreen>(*this)),
      net(model, http, engine().loop, program.clock, *road),
      gateway({.type = ServerType(settings.SERVER_TYPE), .selectVisible = settings.debug}, urls, http, model,
              *road),
      panels(*this) {}

Session::~Session() = default;
