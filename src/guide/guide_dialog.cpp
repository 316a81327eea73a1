#include "guide/guide_dialog.hpp"

#include "shell/anim_utils.hpp"

using namespace actions;

GuideSpeech::GuideSpeech(Session& session, const std::string& layout) : BaseUI(session, layout) {
    hint.setVisible(false);
    Node& guide = widget("guide");
    guide.setPosition(guide.position() - Vec2{0, 20});
    guide.run(moveBy(0.25f, {0, 20}).ease(Ease::sineOut));
    setTakesTouches(true);
    onClick([this] {
        if (canClick) this->session.guide.doGuide();
    });
}

GuideDialog::GuideDialog(Session& session, std::string_view text) : GuideSpeech(session, "GuideTalk") {
    type("contentTxt", text, [this] { allowTap(); });
}

void GuideSpeech::type(const std::string& label, std::string_view text, std::function<void()> written) {
    constexpr int framesBetween = 3;
    typewriter.startType(widget<Label>(label), session.getText(text), std::move(written), framesBetween);
}

void GuideSpeech::allowTap() {
    canClick = true;
    hint.setVisible(true);
    hint.run(forever(sequence(moveBy(0.5f, {0, 6}), moveBy(0.5f, {0, -6}))));
}

GuideLastDialog::GuideLastDialog(Session& session) : GuideSpeech(session, "GuideLastTalk") {
    type("contentTxt1", "Guide_1", [this] {
        type("contentTxt2", "Guide_2", [this] {
            dropGift();
            type("contentTxt3", "Guide_3", [this] { allowTap(); });
        });
    });
}

// Onto the edge of the panel
void GuideLastDialog::dropGift() {
    Node& gift = widget("icon");
    Node& rays = widget("rays");
    gift.setVisible(true);
    gift.setOpacity(0);
    gift.setPosition(gift.position() + Vec2{0, 160});
    gift.run(parallel(fadeIn(0.2f), sequence(moveBy(0.3f, {0, -160}).ease(Ease::in2),
                                             scaleTo(0.06f, 1.1f, 0.85f), scaleTo(0.12f, 1))));
    rays.setOpacity(0);
    rays.run(sequence(delay(0.3f), show(), fadeTo(0.3f, 220)));
    AnimUtils::turn(rays);
}
