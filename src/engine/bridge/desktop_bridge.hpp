#pragma once

#include <memory>
#include <unordered_map>

#include "core/loop.hpp"
#include "engine/bridge/mobile_bridge.hpp"

class Engine;
class Node;
class TextField;

// A desktop has no channel, so the player's account belongs to this installation: a secret that is made once
// and kept among the stored keys. Pages are shown as texts. Whatever needs a window is left to Window.
class DesktopBridge : public MobileBridge, public Owner {
public:
    explicit DesktopBridge(Engine& engine) : engine(engine) {}

    void initSDK(Answer callback, Life life) override;
    void login(SignIn way, int account, Answer callback, Life life) override;
    void loginWithLocalInfo(Answer callback, Life life) override;
    bool isWxInstalled() const override { return true; }
    void setLogoutCallback(std::function<void()>, Life) override {}  // nobody else could sign the player out
    void loginOut() override {}

    void startLocation() override {}
    std::string getLocation() const override { return "0_0|0"; }
    void openMarket() override;
    // Puts the text where the player can paste it.
    void mobShare(int target, const std::string& title, const std::string& text, const std::string& image,
                  const std::string& link, std::function<void(int result)> callback, Life life) override;
    void addNotification(int id, double milliseconds, const std::string& title, Color titleColor,
                         const std::string& text, Color textColor) override;
    void removeNotification(int id) override;
    void setClipText(const std::string& text) override { clipboard = text; }
    std::string getClipText() const override { return clipboard; }
    void exit() override;

    void addWebView(const Rect& place, const std::string& address) override;
    void removeWebView() override;
    void addEditBox(const EditBox& box) override;
    void removeEditBox() override;
    std::string getEditText() const override;
    void setEditText(const std::string& text) override;
    void showSoftInput() override;
    void hideSoftInput() override;

protected:
    // A notification is due.
    virtual void notify(const std::string& title, const std::string& text);

    Engine& engine;

private:
    std::string stored(const std::string& key, int digits);
    std::shared_ptr<Node> show(std::shared_ptr<Node> node, const Rect& place);

    std::string clipboard;
    std::unordered_map<int, Loop::TimerId> notifications;
    std::weak_ptr<Node> page;
    std::weak_ptr<TextField> box;
};
