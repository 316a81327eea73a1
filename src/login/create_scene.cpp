#include "login/create_scene.hpp"

#include <nlohmann/json.hpp>

#include "core/utf8.hpp"
#include "login/channel_report.hpp"
#include "login/dice.hpp"
#include "login/random_names.hpp"

using namespace GameConst;

static constexpr char nameFont[] = "fonts/fzhj.ttf";
static constexpr int shortestName = 2, longestName = 7;

CreateScene::CreateScene(Session& session)
    : BaseUI(session, "CreateRole_Panel"), choices{makeChoice(PLAYER_MALE), makeChoice(PLAYER_FEMALE)} {
    initNameBox();
    initDice(session, widget("randomBtn"), [this] {
        needChange = true;
        chosen().name = getRandomName(chosen().sex, random);
        nameBox->setText(chosen().name);
    });
    onClick("createBtn", [this] { create(); });
    select(session.model.identity.sex == PLAYER_MALE ? PLAYER_MALE : PLAYER_FEMALE);
}

CreateScene::Choice CreateScene::makeChoice(int sex) {
    const bool male = sex == PLAYER_MALE;
    auto& box = widget<CheckBox>(male ? "selectboy" : "selectgirl");
    box.onChange([this, sex](bool) { select(sex); });

    constexpr float side = 220, height = 30;
    const auto figure = session.armatures.create(male ? DEFAULT_MALE_SIT_AVATAR : DEFAULT_FEMALE_SIT_AVATAR);
    figure->setPosition(male ? side : size().width - side, size().height / 2 + height);
    figure->setScale(0.95f);
    figure->play("Animation");
    widget("figures").add(figure);

    auto ground = make<Node>();
    ground->setAnchor({0.5f, 0.5f});
    ground->setSize({130, 330});
    ground->setPosition(0, 160);
    ground->onClick([this, sex] { select(sex); });
    figure->add(ground);
    return {sex, box, figure, getRandomName(sex, random)};
}

void CreateScene::initNameBox() {
    nameBox = &widget("editBg").add(make<TextField>("ui/ui_res/alpha0.png", Size{220, 40}));
    nameBox->setPosition(330, 76);
    nameBox->setFont(nameFont, 24);
    nameBox->setTextColor(white);
    nameBox->setPlaceholder("请输入名字", {168, 196, 196});
    nameBox->onEvent([this](TextField::Event event) { onNameEvent(event); });
    const std::string& offered = session.model.identity.nickName;
    if (offered.empty() || !isReadable(offered)) return;
    nameBox->setText(offered);
    needChange = false;
}

void CreateScene::select(int sex) {
    for (Choice& choice : choices) {
        const bool selected = choice.sex == sex;
        choice.box.setSelected(selected);
        choice.box.setTakesTouches(!selected);
        choice.figure->setEffect(selected ? Effect{} : grey);
        if (selected)
            choice.figure->resume();
        else
            choice.figure->pause();
        if (selected) widget("glow").setPosition(choice.figure->position() + Vec2{0, 110});
        if (selected && needChange) nameBox->setText(choice.name);
    }
}

bool CreateScene::isReadable(const std::string& name) const { return engine().fonts.hasAll(nameFont, name); }

static std::string withoutBlanks(std::string text) {
    for (const std::string_view blank : {" ", "\t", "\u3000"})
        for (size_t at; (at = text.find(blank)) != text.npos;) text.erase(at, blank.size());
    return text;
}

void CreateScene::onNameEvent(TextField::Event event) {
    if (event == TextField::Event::began) needChange = false;
    if (event != TextField::Event::ended) return;
    const std::string name = withoutBlanks(nameBox->text());
    const bool readable = isReadable(name);
    nameBox->setText(readable ? name : "");
    if (!readable) session.tips.show(session.getText("Name_1"));
}

void CreateScene::create() {
    const std::string& name = nameBox->text();
    const int length = UTF8::len(name);
    const char* refusal = length == 0             ? "Name_2"
                          : !isReadable(name)     ? "Name_5"
                          : length < shortestName ? "Name_3"
                          : length > longestName  ? "Name_4"
                                                  : nullptr;
    if (refusal) return session.tips.show(session.getText(refusal));

    const Identity& identity = session.model.identity;
    const Settings& settings = session.settings;
    constexpr int ownSoftware = 10'000;  // tells channels with their own software from the others
    Json message = {{"openId", identity.playerId},
                    {"name", name},
                    {"sex", chosen().sex},
                    {"area", identity.serverId},
                    {"cid", settings.USE_SDK ? settings.PLATFORM_SDK + ownSoftware : settings.PLATFORM}};
    if (!identity.avatarUrl.empty()) message["url"] = identity.avatarUrl;
    sendMessage(Cmd::PLAYER_CREATE_1, message,
                {.succ = [this](const Reply&) { reportPlayer(session, PlayerNews::created); }});
}
