// What the engine can draw, beside the workshop's pictures.
#include "engine/armature/armature.hpp"
#include "engine/ui/bar.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/label.hpp"
#include "engine/ui/list_view.hpp"
#include "shots/shots.hpp"

using namespace actions;

static void showFriends(Session&, Scene& scene) {
    struct Friend {
        const char *name, *realm, *level, *seen;
        bool female;
    };
    constexpr Friend friends[] = {
        {"青鸾仙子", "元婴中期", "86级", "在线", true},    {"云中鹤", "金丹圆满", "72级", "三刻前", false},
        {"小桃夭", "筑基后期", "45级", "在线", true},      {"剑出寒山", "元婴初期", "80级", "一日前", false},
        {"白露未晞", "金丹初期", "66级", "在线", true},    {"逍遥客", "筑基中期", "41级", "三日前", false},
        {"一叶孤舟", "炼气圆满", "20级", "七日前", false},
    };
    scene.removeAllChildren();
    Node& root = scene.add(engine().layouts.load("tests/shots/friends"));
    const auto text = [](Node& node, const char* name) -> Label& { return *node.find<Label>(name); };
    constexpr const char* tabs[] = {"道友", "申请", "附近"};
    for (int i = 0; i < 3; ++i) text(*root.find("tab" + std::to_string(i + 1)), "caption").setText(tabs[i]);
    Button& chosen = *root.find<Button>("tab1");
    chosen.setPictures("ui/kit/tab_1");
    text(chosen, "caption").setTextColor(white);
    text(chosen, "caption").setOutline({74, 20, 8}, 2);
    text(root, "tx_num").setText("道友 23/60");
    ListView& list = *root.find<ListView>("ListView");
    for (const auto& [name, realm, level, seen, female] : friends) {
        Node& row = list.append();
        text(row, "txt_name").setText(name);
        text(row, "txt_realm").setText(realm);
        text(row, "txt_level").setText(level);
        text(row, "txt_time").setText(seen);
        const std::string sex = female ? "nv" : "nan";
        row.find<Image>("img_sex")->setPicture("ui/ui_res/" + sex);
        row.find<Image>("img_avatar")->setPicture("ui/ui_res/morentouxiang_" + sex + "_80_img");
    }
}

// A stretched panel, outlined and wrapped texts, a list under a finger, figures with their colours changed
// and a fighter in motion.
static void showDemo(Session&, Scene& scene) {
    Node& panel = scene.add(make<Image>("ui/kit/panel"));
    panel.setSize({596, 300});
    panel.setPosition(320, scene.size().height - 180);
    Label& verse = panel.add(
        make<Label>("云横秦岭家何在？雪拥蓝关马不前。\n山中无甲子，寒尽不知年。", 26, Color{58, 42, 32}));
    verse.setWrapWidth(500);
    verse.setPosition(298, 210);
    float x = 90;
    for (const float outline : {0.f, 1.f, 2.f, 3.f, 4.f}) {
        Label& label = panel.add(make<Label>("筑基", 34));
        label.setOutline({60, 20, 10}, outline);
        label.setPosition(x, 130);
        x += 104;
    }
    Label& small =
        panel.add(make<Label>("十八号字：每日可赠礼十次，过时不候 0123456789", 18, Color{138, 106, 72}));
    small.setPosition(298, 70);

    ListView& list = scene.add(make<ListView>(Size{280, 260}, 6.f));
    list.setPosition(20, scene.size().height - 620);
    for (int i = 1; i <= 8; ++i) {
        auto row = make<Image>("ui/kit/row");
        row->setSize({270, 54});
        row->add(make<Label>("第" + std::to_string(i) + "层", 22, Color{58, 42, 32})).setPosition(135, 27);
        list.append(row);
    }
    const Vec2 finger = list.toWorld({140, 200});
    engine().input.touch(Touch::began, finger);
    engine().input.touch(Touch::moved, finger + Vec2{0, 20});
    engine().input.touch(Touch::moved, finger - Vec2{0, 90});  // past the first row: it stretches

    constexpr Effect effects[] = {{}, grey, {120, 0, 0}, {0, 0.5f, 0}, {0, 0, 0.4f}};
    for (int i = 0; i < 5; ++i) {
        Image& item = scene.add(make<Image>("ui/kit/home_bag_0"));
        item.setScale(0.8f);
        item.setPosition(360 + 100 * float(i % 3), scene.size().height - 400 - 110 * float(i / 3));
        item.setEffect(effects[i]);
    }
    engine().armatures.add("animation/battle/player/front_nan_lqfr");
    for (int i = 0; i < 3; ++i) {
        Armature& fighter = scene.add(make<Armature>("front_nan_lqfr"));
        fighter.setPosition(130 + 190 * float(i), 60);
        fighter.play(fighter.hasMovement("attack") ? "attack" : "idle");
        if (i == 1) fighter.setEffect(grey);
        if (i == 2) fighter.setColor({255, 140, 140});
        fighter.setScale(i == 2 ? -1.f : 1.f, 1);
    }
    Bar& bar = scene.add(make<Bar>("ui/kit/bar_red_fill"));
    bar.setPosition(320, 30);
    bar.run(percentTo(1, 40));
}

// A tip below a tapped row: how it unfolds, side by side, and how it gives way to another.
static void showTips(Session&, Scene& scene) {
    constexpr int moments = 6, frames = 3;
    for (int i = 0; i < moments; ++i) {
        Node& place = scene.add(make<Node>());
        place.setScale(0.4f);
        place.setPosition(10 + 212 * float(i % 3), i < 3 ? 510 : 60);
        ListView& list = place.add(make<ListView>(Size{502, 1000}, 6.f));
        list.setTemplate(make<Image>("ui/ui_res/friend_liebiaoditiao_img"));
        const auto tip = make<Image>("ui/ui_res/bag_xialakuang_img");
        for (const float x : {146.f, 356.f}) {
            Node& button = tip->add(make<Button>("ui/ui_res/gongyong_tubiaodi_anniu_btn_0"));
            button.setPosition(x, 66);
            button.add(make<Image>("ui/ui_res/bag_anniu_shiyong_btn_0")).setPosition(49, 49);
        }
        list.setTipTemplate(tip);
        for (int row = 1; row <= 6; ++row)
            list.append().add(make<Label>(std::to_string(row), 40, black)).setPosition(250, 52);
        const auto open = [&list](int row) {
            list.fingerDown(list.row(row)->toWorld({10, 10}));
            list.openTip();
        };
        if (i < 3) {
            list.after(float(moments - i * 2) * frames / 60.f, [open] { open(1); });
            continue;
        }
        open(1);
        list.after(0.3f - float(i - 3) * frames / 60.f, [open] { open(3); });
    }
}

std::vector<Shot> engineShots() {
    return {{"friends", showFriends}, {"demo", showDemo, 0.4}, {"list_tips", showTips, 0.35}};
}
