#include "shell/alert.hpp"

#include "engine/ui/button.hpp"
#include "engine/ui/label.hpp"
#include "shell/anim_utils.hpp"
#include "shell/blocker.hpp"
#include "shell/mask_layer.hpp"

static constexpr int alertZ = MaskLayer::z + 2;  // the guide waits for the answer

static Node& addImage(Node& parent, const std::string& path, float x, float y) {
    Image& image = parent.add(make<Image>(path));
    image.setPosition(x, y);
    return image;
}

static Button& addButton(Node& frame, const char* name, const std::string& path,
                         const std::function<void()>& callback) {
    Button& button = frame.add(make<Button>(path));
    button.name = name;
    button.onClick([callback] {
        if (callback) callback();
    });
    return button;
}

void Alert::show(const std::string& text, const AlertOptions& options, Node* parent) {
    engine().input.edit(nullptr);
    close();

    const auto overlay = makeBlocker(100);
    Image& frame = overlay->add(make<Image>("ui/ui_res/jiazai_gengxin_tishikuang_img"));
    Size size = options.size.width > 0 ? options.size : frame.size();

    Button& yes = addButton(frame, "yes", "ui/ui_res/bug_anniu2_lv_btn_0", options.yesCallBack);
    const Size button = yes.size();
    const float buttonsY = button.height * 0.9f;
    auto message = make<Label>(text, 24);
    message->setAlign(Align::center);
    message->setWrapWidth(size.width - (options.needCloseBtn ? 170 : 100));
    // A long text makes the frame taller, so that it never runs into the buttons.
    size.height = std::max(size.height, message->size().height + 60 + buttonsY + button.height / 2);
    message->setAnchor({0.5f, 0.5f});
    message->setPosition(size.width / 2, (size.height + buttonsY + button.height / 2) / 2);
    frame.add(message);
    frame.setSize(size);
    frame.setPosition(screenCenter());

    addImage(yes, options.yesLabel.empty() ? yesStr : options.yesLabel, button.width / 2,
             button.height / 2 + 1);
    if (options.removeNoBtn) {
        engine().input.returnPresses(yes);
        yes.setPosition(size.width / 2, buttonsY);
    } else {
        const float aside = button.width * (options.needBigBtn ? 0.65f : 0.75f);
        yes.setPosition(size.width / 2 + aside, buttonsY);
        Button& no = addButton(frame, "no", "ui/kit/btn_amber_0", options.noCallBack);
        no.setSize(button);
        no.setPosition(size.width / 2 - aside, buttonsY);
        addImage(no, options.noLabel.empty() ? cancelStr : options.noLabel, button.width / 2,
                 button.height / 2 + 1);
    }
    if (options.needCloseBtn) {
        Button& cross = addButton(frame, "close", "ui/ui_res/bag_guanbi_btn_0", [this] { close(); });
        cross.setPosition(size.width - cross.size().width / 2 - 15,
                          size.height - cross.size().height / 2 - 15);
    }

    AnimUtils::runInWindowScaleAnim(frame);
    layout = overlay;
    (parent ? *parent : *engine().director.runningScene()).add(overlay, alertZ);
    engine().input.onBackKey(*overlay, options.needCloseBtn  ? [this] { close(); }
                                       : options.removeNoBtn ? options.yesCallBack
                                                             : options.noCallBack);
}

void Alert::ask(const std::string& text, const std::function<void()>& yes, bool needBigBtn) {
    const auto agree = [this, yes] {
        close();
        yes();
    };
    show(text, {.yesCallBack = agree, .noCallBack = [this] { close(); }, .needBigBtn = needBigBtn});
}

void Alert::close() {
    if (const NodeRef shown = layout.lock()) shown->removeFromParent();
    layout.reset();
}
