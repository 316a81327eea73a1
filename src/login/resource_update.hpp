#pragma once

#include <deque>

#include "core/loaders.hpp"
#include "login/login_view.hpp"
#include "net/update_list.hpp"

// Brings the game's files up to date before anybody signs in. A tap repeats a failed check; after a failed
// download the next start of the game tries again.
class ResourceUpdate : public Owner {
public:
    // `ready` runs when there is nothing to install. After an installation the game begins anew instead.
    ResourceUpdate(Session& session, LoginView& view, std::function<void()> ready);

    void checkVersion();

private:
    void takeList(const std::string& list);
    void ask();
    void download();
    void onLoadStatus(int status, double a, double b);
    void checkIOSGateway();
    void install(const std::string& verName, int version);

    Session& session;
    LoginView& view;
    const std::function<void()> ready;
    AssetsLoader loader;
    std::deque<UpdateEntry> pending;  // oldest first
};
