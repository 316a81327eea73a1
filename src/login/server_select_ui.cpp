#include "login/server_select_ui.hpp"

#include <fmt/format.h>

#include "shell/blocker.hpp"
#include "shell/labels.hpp"

using namespace actions;

static constexpr float rolledUp = 40, unrolled = 432;
static constexpr float paperHeight = 480;
static constexpr float rodShift = 15, rodWay = 215;

struct WidthTo {
    float to;
    float from = 0;

    void start(Node& node) { from = node.size().width; }
    void apply(Node& node, float part) { node.setSize({from + (to - from) * part, node.size().height}); }
};

ServerSelectUI::ServerSelectUI(Session& session, std::function<void(int)> chosen)
    : BaseUI(session, "SelectServerUI"), chosen(std::move(chosen)) {
    const Vec2 middle{size().width / 2, size().height / 2};
    setBackground(black, 160);
    setTakesTouches(true);

    // The scroll is as wide as the opening through which it is seen.
    auto opening = make<Node>();
    opening->setAnchor({0.5f, 0.5f});
    opening->setPosition(middle);
    opening->setSize({rolledUp, paperHeight});
    opening->setClips(true);
    root->removeFromParent();
    opening->add(root).setEdges({.centerX = 0, .centerY = 0});
    paper = &add(opening);

    for (const int side : {0, 1}) {
        auto rod = make<Image>("ui/ui_res/xuanxiu_juanzhou_zhou_img.png");
        rod->setSize({60, 325});
        rod->setPosition(middle + Vec2{side == 0 ? -rodShift : rodShift, 0});
        rod->setScale(side == 0 ? 1.f : -1.f, 1);
        rod->setOpacity(0);
        rods[side] = &add(rod, 10);
    }
    for (const int line : {1, 2}) showLine(line);
}

void ServerSelectUI::showLine(int line) {
    const std::string number = std::to_string(line);
    widget<Label>("txt_server_name" + number)
        .setText((line == 1 ? "一区 " : "二区 ") + session.urls.serverConfig[line - 1].serverName);

    auto& box = widget<CheckBox>("checkbox_" + number);
    const bool current = session.model.identity.serverId == line;
    box.setSelected(current);
    box.setTakesTouches(!current);
    box.onChange([this, line](bool) { choose(line); });
    onClick("btn_select" + number, [this, line] { choose(line); });

    const auto characters = session.model.characters.getCharactersByOpenId(session.model.identity.openId);
    const auto own = std::find_if(characters.begin(), characters.end(),
                                  [&](const Character& one) { return one.serverId == line; });
    const bool known = own != characters.end();
    auto &name = widget<Label>("txt_name" + number), &level = widget<Label>("txt_level" + number);
    auto& sex = widget<Image>("img_sex" + number);
    for (Node* part : std::initializer_list<Node*>{&name, &level, &sex}) part->setVisible(known);
    widget("txt_no" + number).setVisible(!known);
    if (!known) return;
    setNameBySex(name, own->name, own->sex);
    level.setText(fmt::format("({}级)", own->level));
    setSex(sex, own->sex);
}

void ServerSelectUI::onEnter() {
    BaseUI::onEnter();
    constexpr float time = 0.5f;
    root->setOpacity(0);
    root->run(fadeIn(time));
    for (const int side : {0, 1})
        rods[side]->run(parallel(moveBy(time, {side == 0 ? -rodWay : rodWay, 0}), fadeIn(time)));
    paper->run(sequence(interval(time, WidthTo{unrolled}), delay(0.2f),
                        call([this] { onClick([this] { close(); }); })));
}

void ServerSelectUI::choose(int line) {
    if (closing || line == session.model.identity.serverId) return;
    for (const int other : {1, 2})
        widget<CheckBox>("checkbox_" + std::to_string(other)).setSelected(other == line);
    chosen(line);
    close();
}

void ServerSelectUI::close(std::function<void()> closed) {
    if (std::exchange(closing, true)) return;
    add(makeBlocker(), 20);
    constexpr float time = 0.3f;
    const auto leave = [] { return sequence(delay(0.2f), fadeOut(0.1f)); };
    root->run(leave());
    for (const int side : {0, 1}) {
        rods[side]->stopActions();
        const Vec2 rest{size().width / 2 + (side == 0 ? -rodShift : rodShift), size().height / 2};
        rods[side]->run(parallel(moveTo(time, rest), leave()));
    }
    paper->stopActions();
    paper->run(sequence(interval(time, WidthTo{rolledUp}),
                        call([this, closed = std::move(closed)] { BaseUI::close(closed); })));
}
