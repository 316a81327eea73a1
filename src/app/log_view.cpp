#include "app/log_view.hpp"

#include "core/log.hpp"
#include "engine/engine.hpp"

static constexpr size_t mostLines = 12;
static constexpr double stay = 8;
static constexpr int overEverything = 100'000;

LogView::LogView() {
    label->setOutline(black, 2);
    label->setAnchor({0, 1});
    Log::redirect([this](std::string_view line) {
        Log::print(line);
        const std::lock_guard lock(mutex);
        arrived.emplace_back(line);
    });
    engine().loop.schedule(
        0.1, [this](double seconds) { show(seconds); }, *this);
}

LogView::~LogView() { Log::redirect({}); }

void LogView::show(double seconds) {
    for (Line& line : lines) line.left -= seconds;
    {
        const std::lock_guard lock(mutex);
        for (std::string& text : arrived) lines.push_back({std::move(text), stay});
        arrived.clear();
    }
    while (!lines.empty() && (lines.front().left <= 0 || lines.size() > mostLines)) lines.pop_front();

    std::string text;
    for (const Line& line : lines) text += line.text + "\n";
    if (text != label->text()) label->setText(text);
    Scene& scene = *engine().director.runningScene();
    if (label->parent() == &scene) return;
    label->removeFromParent();
    const Size screen = engine().screen.size();
    label->setWrapWidth(screen.width - 20);
    label->setPosition(10, screen.height - 110);
    scene.add(label, overEverything);
}
