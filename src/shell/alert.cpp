#include "shell/alert.hpp"

#include "engine/ui/button.hpp"
#include "engine/ui/label.hpp"
#include "shell/anim_utils.hpp"
#include "shell/blocker.hpp"

// What the kinds of alerts differ in.
struct Style {
    int z;
    const char* frame;
    const char* yesLabel;
    const char* noLabel;
};
static constexpr Style styles[] = {
    {1000, "ui/ui_res/jiazai_gengxin_tishikuang_img", Alert::yesStr, Alert::cancelStr},
    {100, "ui/ui_res/tongyong_tianchu1_di_img", Alert::addPowerStr, Alert::waitPowerStr},
};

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

// The title over the frame, and what the energy costs on the button that buys it.
static void addPrice(Node& frame, Node& yes, const AlertOptions& options) {
    Node& title = addImage(frame, "ui/ui_res/tongyong_tianchu1_tibuzuzi_img", 0, 0);
    title.setPosition(frame.size().width / 2, frame.size().height - title.size().height + 3);
    const float x = yes.size().width / 2, y = yes.size().height / 2;
    addImage(yes, "ui/ui_res/tongyong_tianchu1_butik1_img", x - 30, y);
    addImage(yes, "ui/ui_res/tongyong_daojv_xiaoyuanbao_img", x - 45, y - 2);
    auto price = make<Label>(options.goldNum, 20);
    price->setFont("fonts/tahomabd.ttf");
    price->setPosition(x - 15, y);
    yes.add(price);
}

void Alert::show(const std::string& text, const AlertOptions& options, Node* parent) {
    const Style& style = styles[size_t(kind)];
    engine().input.edit(nullptr);
    close();

    const auto overlay = makeBlocker(100);
    Image& frame = overlay->add(make<Image>(style.frame));
    Size size = options.size.width > 0 ? options.size : frame.size();

    Button& yes = addButton(frame, "yes", "ui/ui_res/bug_anniu2_lv_btn_0", options.yesCallBack);
    const Size button = yes.size();
    const float buttonsY = button.height * 0.9f;
    auto message = make<Label>(text, 24);
    message->setAlign(Align::center);
    if (kind == Kind::question) {
        message->setWrapWidth(size.width - (options.needCloseBtn ? 170 : 100));
        // A long text makes the frame taller, so that it never runs into the buttons.
        size.height = std::max(size.height, message->size().height + 60 + buttonsY + button.height / 2);
        message->setAnchor({0.5f, 1});
        message->setPosition(size.width / 2, size.height - 40);
    } else {
        message->setPosition(size.width / 2, size.height / 2 + 20);
    }
    frame.add(message);
    frame.setSize(size);
    frame.setPosition(screenCenter());

    const std::string& yesLabel = options.yesLabel.empty() ? style.yesLabel : options.yesLabel;
    if (kind == Kind::energy) addPrice(frame, yes, options);
    addImage(yes, yesLabel, button.width / 2 + (kind == Kind::energy ? 36 : 0), button.height / 2 + 1);
    if (options.removeNoBtn) {
        yes.setPosition(size.width / 2, buttonsY);
    } else {
        const bool close = options.needBigBtn || kind == Kind::energy;
        const float aside = button.width * (close ? 0.65f : 0.75f);
        yes.setPosition(size.width / 2 + aside, buttonsY);
        Button& no = addButton(frame, "no", "ui/ui_res/bug_anniu2_cheng_btn_0", options.noCallBack);
        no.setPosition(size.width / 2 - aside, buttonsY);
        addImage(no, options.noLabel.empty() ? style.noLabel : options.noLabel, button.width / 2,
                 button.height / 2 + 1);
    }
    if (options.needCloseBtn) {
        Button& cross = addButton(frame, "close", "ui/ui_res/bag_guanbi_btn_0", [this] { close(); });
        cross.setPosition(size.width - cross.size().width / 2 - 15,
                          size.height - cross.size().height / 2 - 15);
    }

    AnimUtils::runInWindowScaleAnim(frame);
    layout = overlay;
    (parent ? *parent : *engine().director.runningScene()).add(overlay, style.z);
}

void Alert::close() {
    if (const NodeRef shown = layout.lock()) shown->removeFromParent();
    layout.reset();
}
