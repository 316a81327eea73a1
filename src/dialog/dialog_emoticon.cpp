#include "dialog/dialog_emoticon.hpp"

#include <fmt/format.h>

#include "core/utf8.hpp"
#include "data/message.hpp"
#include "engine/ui/list_view.hpp"

using namespace actions;

static constexpr int faces = 92, perPage = 23;
static constexpr int firstForVIP = 47;

static std::string pictureOf(int number) { return fmt::format("ui/ui_res/emoticon/a{:03}", number); }

DialogEmoticon::DialogEmoticon(Session& session, TextField* field)
    : BaseDialog(session, "DialogEmoticon", {.covers = false}),
      ownField(!field),
      field(field ? field->weak_from_this() : std::weak_ptr<Node>()) {
    for (int number = 1; number <= faces; ++number) {
        Node& page = widget("page" + std::to_string((number - 1) / perPage + 1));
        Image& face = widget<Image>(page, "face" + std::to_string((number - 1) % perPage + 1));
        face.setPicture(pictureOf(number));
        face.onTouch([this, number](Node& sender, Touch phase) { touch(sender, phase, number); });
        if (number % perPage == 0) {
            widget(page, "btn_del").onClick([this] { setText(shorten(text())); });
            if (number >= firstForVIP && !session.model.playerData.isVIP()) page.setOpacity(153);
        }
    }
    pages.onPage([this](int page) { showPage(page); });
    showPage(0);
    onClick("btn_close", [this] { close(); });
}

void DialogEmoticon::showPage(int page) {
    for (int i = 0; i < faces / perPage; ++i)
        widget<Image>("iv_point_" + std::to_string(i + 1))
            .setPicture(i == page ? "ui/ui_res/liandan_jinduqiu0_img" : "ui/ui_res/liandan_jinduqiu1_img");
    widget<Image>("iv_title")
        .setPicture(page * perPage + 1 < firstForVIP ? "ui/ui_res/shijieliaotian_morenbiaoqingzi_img"
                                                     : "ui/ui_res/liaotian_biaoqing_xiaorouwan1_zi_img");
}

// The held face is shown large, above the finger.
void DialogEmoticon::touch(Node& face, Touch phase, int number) {
    const bool held = phase == Touch::began || phase == Touch::moved;
    preview.setVisible(held);
    if (held)
        preview.setPosition(window.toNode(face.toWorld({face.size().width / 2, face.size().height * 0.8f})));
    if (phase == Touch::began) {
        widget<Image>("iv_img").setPicture(pictureOf(number));
        preview.stopActions();
        preview.setScale(0.5f);
        preview.run(scaleTo(0.08f, 1));
    }
    if (phase == Touch::ended) insert(number);
}

void DialogEmoticon::insert(int number) {
    if (number >= firstForVIP && !session.model.playerData.isVIP())
        return session.tips.show(session.getText("Emoticon_1"));
    const std::string longer = fmt::format("{}/{:03}", text(), number);
    if (UTF8::len(longer) <= Message::longestText) setText(longer);
}

std::string DialogEmoticon::shorten(const std::string& text) {
    constexpr size_t length = 4;
    if (text.size() >= length) {
        const std::string end = text.substr(text.size() - length);
        for (int number = 1; number <= faces; ++number)
            if (end == fmt::format("/{:03}", number)) return text.substr(0, text.size() - length);
    }
    return UTF8::sub(text, 1, std::max(0, UTF8::len(text) - 1));
}

std::string DialogEmoticon::text() const {
    if (ownField) return engine().bridge->getEditText();
    const auto line = std::static_pointer_cast<TextField>(field.lock());
    return line ? line->text() : "";
}

void DialogEmoticon::setText(const std::string& text) {
    if (ownField) return engine().bridge->setEditText(text);
    if (const auto line = std::static_pointer_cast<TextField>(field.lock())) line->setText(text);
}
