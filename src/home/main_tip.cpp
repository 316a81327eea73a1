#include "home/main_tip.hpp"

#include <fmt/chrono.h>

#include "config/config_progress.hpp"
#include "shell/labels.hpp"

MainTip::MainTip(Session& session) : BaseUI(session, "MainInfoTip") { setVisible(false); }

void MainTip::show() {
    updateView();
    setVisible(true);
    onFrame([this](double) { updateTime(); });
}

void MainTip::leave() {
    setVisible(false);
    onFrame({});
}

void MainTip::updateView() {
    const PlayerData& player = session.model.playerData;
    const PlayerLevelRow* level = session.tables.playerLevel.getVarByIndex(player.level);
    const std::int64_t needed = level ? std::max<std::int64_t>(level->exp - player.exp, 0) : 0;
    const struct {
        std::string name, text;
    } lines[] = {{"id", std::to_string(player.id)},
                 {"level", std::to_string(player.level)},
                 {"friendly", std::to_string(player.glamour)},
                 {"exp", std::to_string(player.exp)},
                 {"need", std::to_string(needed)},
                 {"server", session.urls.getServerName()}};

    constexpr float margin = 25, gap = 26, besideText = 172;
    float widest = 0;
    for (const auto& line : lines) {
        auto& title = widget<Label>(line.name + "Title");
        auto& value = widget<Label>(line.name + "Txt");
        value.setText(line.text);
        value.setEdges({.left = margin + title.size().width + gap, .top = {}});
        widest = std::max(widest, value.size().width);
    }
    Node& bg = widget("bg");
    bg.setSize({widest + besideText, bg.size().height});
    updateTime();
}

void MainTip::updateTime() {
    const std::time_t now = std::time_t(session.program.clock.now());
    if (now == shownTime) return;
    shownTime = now;
    widget<Label>("timeTxt").setText(fmt::format("{:%H:%M:%S}", fmt::localtime(now)));
}
