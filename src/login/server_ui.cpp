#include "login/server_ui.hpp"

#include "login/server_select_ui.hpp"

ServerUI::ServerUI(Session& session, std::function<void()> enter) : BaseUI(session, "ServerUI") {
    engine().bridge->setLogoutCallback(session.program.logout, session);
    on(Hub::update_debug_server, [this] { setServerView(this->session.model.identity.serverId); });
    onClick("loginBtn", std::move(enter));
    onClick("btn_set", [this] { open<ServerSelectUI>([this](int line) { setServerView(line); }); });
    setServerView(firstLine());
}

// The line of the only character, the first one for an account without any, where all levels and the guild
// war are open, else that of the last time.
int ServerUI::firstLine() const {
    constexpr int openLine = 1;
    const auto characters = session.model.characters.getCharactersByOpenId(session.model.identity.openId);
    if (characters.empty()) return openLine;
    if (characters.size() == 1) return characters.front().serverId;
    return session.model.keys.getInteger("serverId", openLine);
}

void ServerUI::setServerView(int line) {
    session.model.identity.serverId = line;
    widget<Image>("img_server")
        .setPicture(line == 1 ? "ui/ui_res/denglu_yiqu_zi_img.png" : "ui/ui_res/denglu_erqu_zi_img.png");
    widget<Image>("img_state")
        .setPicture(line == 1 ? "ui/ui_res/denglu_re_img.png" : "ui/ui_res/denglu_xin_img.png");
    const UrlConfig& urls = session.urls;
    widget<Label>("txt_name").setText(urls.getServerName());

    const std::string* const choices[] = {&urls.getLocalGateway(), &urls.getAndroidGateway(),
                                          &urls.TORMEL_ADRESS, &urls.OSKA_ADRESS, &urls.getIOSGateway()};
    session.gateway.setGateWayIp(*choices[session.model.identity.debugServerId - 1]);
}
