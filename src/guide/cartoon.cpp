#include "guide/cartoon.hpp"

using namespace actions;

Cartoon::Cartoon(Session& session, const std::string& layout, Turn turn)
    : BaseUI(session, layout),
      turn(std::move(turn)),
      isWoman(!session.model.playerData.isMale()),
      own(isWoman ? "nv" : "nan"),
      other(isWoman ? "nan" : "nv") {
    if (Node* unseen = root->find(other)) unseen->removeFromParent();
    if (Node* skip = root->find("skipBtn"))
        skip->onClick([this] {
            stopActions();
            end();
        });
}

void Cartoon::tell(std::vector<Beat> beats) {
    std::vector<Action> film;
    for (Beat& beat : beats) {
        film.push_back(delay(beat.wait));
        film.push_back(call(std::move(beat.act)));
    }
    run(sequence(std::move(film)));
}

void Cartoon::moveInFrom(const std::string& name, Vec2 from) {
    Node& picture = widget(name);
    picture.setVisible(true);
    picture.setPosition(picture.position() + from);
    picture.run(moveBy(0.3f, from * -1).ease(Ease::backOut));
    sound("audio/SE_Scence_Change_02.mp3");
}

void Cartoon::moveOut(const std::string& name, Vec2 by) {
    widget(name).run(sequence(moveBy(0.3f, by).ease(Ease::backIn), actions::hide()));
}

void Cartoon::fade(const std::string& name, float seconds) {
    Node& thing = widget(name);
    const float opacity = thing.opacity();
    thing.setVisible(true);
    thing.setOpacity(0);
    thing.run(fadeTo(seconds, opacity));
}

void Cartoon::say(const std::string& bubble, std::string_view line) {
    Node& words = widget(bubble);
    if (!line.empty())
        for (const NodeRef& one : words.children()) one->setVisible(one->name == line);
    words.stopActions();
    words.setVisible(true);
    words.setOpacity(255);
    words.setScale(0);
    words.run(scaleTo(0.25f, 1).ease(Ease::backOut));
}

void Cartoon::hush(const std::string& bubble) {
    widget(bubble).run(sequence(fadeOut(0.2f), actions::hide()));
}

void Cartoon::shake() {
    std::vector<Action> blows;
    for (const float way : {8.f, -16.f, 14.f, -12.f, 10.f, -4.f}) blows.push_back(moveBy(0.05f, {0, way}));
    root->run(sequence(std::move(blows)));
}

Armature& Cartoon::play(const GameConst::Animation& effect, Node& parent, Vec2 at,
                        std::function<void()> ended) {
    Armature& playing = parent.add(session.armatures.create(effect), 20);
    playing.setPosition(at);
    ArmatureManager::playAndRemove(playing, "Animation1", std::move(ended));
    return playing;
}

void Cartoon::breathe(Node& body) {
    constexpr float deep = 1.02f;
    body.run(
        forever(sequence(scaleBy(1.3f, deep, deep).ease(Ease::sineOut), scaleBy(1.5f, 1 / deep, 1 / deep))));
}

void Cartoon::offer(const std::string& button, std::function<void()> chosen) {
    widget("skipBtn").setVisible(false);
    fade(button, 0.2f);
    widget(button).run(forever(sequence(scaleTo(0.3f, 1.1f), scaleTo(0.2f, 1))));
    onClick(button, std::move(chosen));
}
