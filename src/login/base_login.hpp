#pragma once

#include "login/create_scene.hpp"
#include "login/loading_chain.hpp"
#include "login/login_panels.hpp"
#include "login/login_view.hpp"
#include "login/resource_update.hpp"
#include "shell/game_scene.hpp"

// The sign-in, from the update of the game's files to the open gate. Until the player is accepted, the
// server's answers come here.
class BaseLogin : public GameScene {
public:
    // Nobody is signed in by himself right after he has signed out.
    BaseLogin(Session& session, bool isLoginOut);

protected:
    void onEnter() override;

private:
    // The sign-in panel appears: the files are up to date.
    void showLoginPanel();
    void autoLogin();
    void showServerUI(std::function<void()> enter);
    void showCreateScene();

    void readReplies();
    void onReply(const Json& reply, const std::function<void()>& take);
    void askAgain();
    void onFailure();
    void accept(const std::function<void()>& take);
    void showPanels(bool shown);

    const bool isLoginOut;
    bool noticeOpen = true;
    bool resCheckSucc = false;  // nothing is left to install

    LoginView& view;
    ResourceUpdate update;
    LoadingChain chain;
    LoginPanel& loginPanel;
    std::shared_ptr<Node> serverUI;
    std::shared_ptr<Node> createLayer;
};
