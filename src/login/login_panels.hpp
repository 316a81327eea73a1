#pragma once

#include "shell/base_ui.hpp"

// How players come to their account. Each kind of sign-in asks its channel in its own way; from then on all
// take the same road: the player chooses a server line and enters, the gateway names the server, and the
// channel's command goes there. Its answer belongs to the login scene.
class LoginPanel : public BaseUI {
public:
    // Lets the player choose the line; `enter` is what the button there does, each time.
    using ShowServers = std::function<void(std::function<void()> enter)>;

    // ---- For the channel that signs players in by itself

    virtual bool hasAutoLogin() const { return false; }
    virtual void doAutoLogin() {}
    // The player has to press a button after all.
    virtual void autoLoginFailt() {}

protected:
    LoginPanel(Session& session, const std::string& layout, ShowServers showServers)
        : BaseUI(session, layout), showServers(std::move(showServers)) {}

    // `send` gets the player's id when the server is found.
    void chooseServer(const std::string& account, std::function<void(const std::string& playerId)> send);
    // Sends what the channel has answered, with the player's id and the line.
    void sendLogin(Cmd::Number command, Json message, const std::string& playerId);

private:
    const ShowServers showServers;
};

// LOGIN_TYPE: 1 a typed account, 2 QQ and WeChat, 3 the publisher's account and WeChat, any other the build's
// own channel, through its software when USE_SDK says so.
std::shared_ptr<LoginPanel> makeLoginPanel(Session& session, LoginPanel::ShowServers showServers);
