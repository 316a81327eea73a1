#include "login/create_scene.hpp"

#include <nlohmann/json.hpp>

#include "data/name_rules.hpp"
#include "login/air.hpp"
#include "login/channel_report.hpp"
#include "login/dice.hpp"
#include "login/random_names.hpp"
#include "net/cmd/player.hpp"
#include "net/error_code.hpp"

using namespace GameConst;

static constexpr char nameFont[] = "fonts/fzhj.ttf";

CreateScene::CreateScene(Session& session)
    : BaseUI(session, "CreateRole_Panel"), choices{makeChoice(PLAYER_MALE), makeChoice(PLAYER_FEMALE)} {
    fillAir(widget("air"));
    initNameBox();
    initDice(session, widget("randomBtn"), [this] { drawName(); });
    onClick("createBtn", [this] { create(); });
    select(session.model.identity.sex == PLAYER_MALE ? PLAYER_MALE : PLAYER_FEMALE);
}

CreateScene::Choice CreateScene::makeChoice(int sex) {
    const bool male = sex == PLAYER_MALE;
    auto& box = widget<CheckBox>(male ? "selectboy" : "selectgirl");
    box.onChange([this, sex](bool) { select(sex); });
    widget(male ? "boy" : "girl").onClick([this, sex] { select(sex); });  // the sign beside it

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
    nameBox.onEvent([this](TextField::Event event) { onNameEvent(event); });
    const std::string& offered = session.model.identity.nickName;
    if (offered.empty() || !isReadable(offered)) return;
    nameBox.setText(offered);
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
        if (selected && needChange) nameBox.setText(choice.name);
    }
}

bool CreateScene::isReadable(const std::string& name) const { return engine().fonts.hasAll(nameFont, name); }

void CreateScene::onNameEvent(TextField::Event event) {
    if (event == TextField::Event::began) needChange = false;
    if (event != TextField::Event::ended) return;
    const std::string name = NameRules::withoutBlanks(nameBox.text());
    const bool readable = isReadable(name);
    nameBox.setText(readable ? name : "");
    if (!readable) session.tips.show(session.getText("Name_1"));
}

void CreateScene::drawName() {
    needChange = true;
    chosen().name = getRandomName(chosen().sex, random);
    nameBox.setText(chosen().name);
}

void CreateScene::create(int redraws) {
    const std::string& name = nameBox.text();
    if (const char* problem = NameRules::problemOf(name, isReadable(name)))
        return session.tips.show(session.getText(problem));

    const Identity& identity = session.model.identity;
    const Settings& settings = session.settings;
    constexpr int ownSoftware = 10'000;  // tells channels with their own software from the others
    Json message = {{"openId", identity.playerId},
                    {"name", name},
                    {"sex", chosen().sex},
                    {"area", identity.serverId},
                    {"cid", settings.USE_SDK ? settings.PLATFORM_SDK + ownSoftware : settings.PLATFORM}};
    if (!identity.avatarUrl.empty()) message["url"] = identity.avatarUrl;
    const int taken = redraws > 0 && name == chosen().name ? ErrorCode::ERR_NO_PLAYER_NAME : 0;
    sendMessage(Cmd::PLAYER_CREATE_1, message,
                {.succ = [this](const Reply&) { reportPlayer(session, PlayerNews::created); },
                 .failed =
                     [this, taken, redraws](int errorCode) {
                         if (!taken || errorCode != taken) return;
                         drawName();
                         create(redraws - 1);
                     },
                 .expected = taken});
}
