#include "engine/bridge/desktop_bridge.hpp"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <random>

#include "core/json.hpp"
#include "core/log.hpp"
#include "core/string_utils.hpp"
#include "engine/engine.hpp"
#include "engine/ui/rich_text.hpp"
#include "engine/ui/scroll_view.hpp"
#include "engine/ui/text_field.hpp"

constexpr int overEverything = 20'000;  // z

// ---- The channel

void DesktopBridge::initSDK(Answer callback, Life life) {
    engine.loop.answer([callback = std::move(callback)] { callback(R"({"PlatformId":0})"); },
                       std::move(life));
}

// Made by the system's own source of chance, as others must not guess it.
std::string DesktopBridge::stored(const std::string& key, int digits) {
    std::string value = engine.keys.getString(key);
    if (!value.empty()) return value;
    std::random_device chance;
    for (int i = 0; i < digits; ++i) value += "0123456789abcdef"[chance() % 16];
    engine.keys.setString(key, value);
    engine.keys.flush();
    return value;
}

void DesktopBridge::login(SignIn way, int account, Answer callback, Life life) {
    const std::string id = stored("account", 12), secret = stored("accountSecret", 32);
    std::string answer;
    switch (way) {
    case SignIn::platform: answer = writeJson({{"openId", id}, {"token", secret}}); break;
    case SignIn::tencent:
        answer = writeJson({{"openId", id},
                            {"type", account},
                            {"openKey", secret},
                            {"payToken", secret},
                            {"pf", "desktop"},
                            {"pfKey", "desktop"},
                            {"nickName", ""},
                            {"sex", 0},
                            {"avatarUrl", ""}});
        break;
    case SignIn::publisher: answer = fmt::format("{}&{}&{}&&&0", account, id, secret); break;
    case SignIn::sdk: answer = writeJson({{"SessionId", secret}, {"UserId", ""}}); break;
    }
    engine.loop.answer([callback = std::move(callback), answer] { callback(answer); }, std::move(life));
}

void DesktopBridge::loginWithLocalInfo(Answer callback, Life life) {
    login(SignIn::tencent, 1, std::move(callback), std::move(life));
}

// ---- The device

void DesktopBridge::openMarket() { Log::write("a new version is there: get it where you got this one"); }

void DesktopBridge::mobShare(int, const std::string& title, const std::string& text, const std::string&,
                             const std::string& link, std::function<void(int)> callback, Life life) {
    setClipText(StringUtils::trim(fmt::format("{}\n{}\n{}", title, text, link)));
    engine.loop.answer([callback = std::move(callback)] { callback(1); }, std::move(life));
}

void DesktopBridge::addNotification(int id, double milliseconds, const std::string& title, Color,
                                    const std::string& text, Color) {
    removeNotification(id);
    notifications[id] = engine.loop.schedule(
        milliseconds / 1000,
        [this, id, title, text](double) {
            removeNotification(id);
            notify(title, text);
        },
        *this);
}

void DesktopBridge::removeNotification(int id) {
    const auto waiting = notifications.find(id);
    if (waiting == notifications.end()) return;
    engine.loop.unschedule(waiting->second);
    notifications.erase(waiting);
}

void DesktopBridge::notify(const std::string& title, const std::string& text) {
    Log::write(fmt::format("{}: {}", title, text));
}

void DesktopBridge::exit() { engine.director.end(); }

// ---- Over the game

// Puts a node over a part of the running scene.
NodeRef DesktopBridge::show(NodeRef node, const Rect& place) {
    const Screen& screen = engine.screen;
    node->setAnchor({0, 1});
    node->setPosition(screen.toDesign({place.x, place.y}));
    node->setSize({place.width / screen.scale(), place.height / screen.scale()});
    if (Scene* scene = engine.director.runningScene()) scene->add(node, overEverything);
    return node;
}

// Pages are texts in which "#cRRGGBB" changes the colour.
static NodeRef pageText(const std::string& text, float width) {
    constexpr size_t codeLength = 6;
    auto page = make<RichText>(width);
    page->setLineSpacing(6);
    Color color = white;
    for (size_t start = 0; start < text.size();) {
        if (text.compare(start, 2, "#c") == 0 && start + 2 + codeLength <= text.size()) {
            color = colorFromHex(std::string_view(text).substr(start + 2, codeLength));
            start += 2 + codeLength;
        }
        const size_t end = std::min(text.find("#c", start + 1), text.size());
        TextStyle style;
        style.size = 22;
        page->addText(text.substr(start, end - start), style, color);
        start = end;
    }
    return page;
}

void DesktopBridge::addWebView(const Rect& place, const std::string& address) {
    removeWebView();
    const NodeRef view = show(make<ScrollView>(), place);
    page = view;
    engine.http->send(
        {.address = address},
        [view = page](bool success, const std::string& text) {
            const NodeRef shown = view.lock();
            if (!shown || !success) return;
            auto& scroll = static_cast<ScrollView&>(*shown);
            const NodeRef content = pageText(text, scroll.size().width);
            scroll.setContentSize({scroll.size().width, content->size().height});
            content->setAnchor({0, 0});
            scroll.content().add(content);
            scroll.scrollToStart();
        },
        *view);
}

void DesktopBridge::removeWebView() {
    if (const NodeRef shown = page.lock()) shown->removeFromParent();
    page.reset();
}

void DesktopBridge::addEditBox(const EditBox& wanted) {
    removeEditBox();
    constexpr float lettersHere = 1.5f;
    auto field = make<TextField>();
    field->setMultiline(!wanted.isSingleLine);
    field->setFont("", wanted.fontSize * lettersHere);
    field->setTextColor(wanted.color);
    field->setMaxLength(wanted.maxLength);
    field->setPlaceholder(wanted.hint, {168, 196, 196});
    field->setText(wanted.text);
    show(field, wanted.place);
    box = field;
}

void DesktopBridge::removeEditBox() {
    if (const auto field = box.lock()) field->removeFromParent();
    box.reset();
}

std::string DesktopBridge::getEditText() const {
    const auto field = box.lock();
    return field ? field->text() : "";
}

void DesktopBridge::setEditText(const std::string& text) {
    if (const auto field = box.lock()) field->setText(text);
}

void DesktopBridge::showSoftInput() {
    if (const auto field = box.lock()) field->openKeyboard();
}

void DesktopBridge::hideSoftInput() {
    if (const auto field = box.lock()) field->closeKeyboard();
}
