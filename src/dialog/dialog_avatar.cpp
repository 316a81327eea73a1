#include "dialog/dialog_avatar.hpp"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "data/player_rules.hpp"
#include "doors/role.hpp"
#include "net/cmd/player.hpp"

DialogAvatar::DialogAvatar(Session& session, int place)
    : BaseDialog(session, "DialogAvatar"), place(place), picture(pictureOf(session.model.playerData, place)) {
    const PlayerData& player = session.model.playerData;
    session.avatars.setBigAvatar(widget<Image>("iv_avatar"), player.playerId, picture, player.sex);
    onClick("btn_ok", [this] { showToOthers(); });
    onClick("btn_delete", [this] { deletePicture(); });
    onClick("btn_close", [this] { close(); });
}

void DialogAvatar::showToOthers() {
    const auto shown = [this](const Reply&) {
        session.model.eventManager.call(Hub::updateSelfAvatar);
        session.model.eventManager.call(Hub::updateHomeScene);
        close();
    };
    sendMessage(Cmd::IMG_SET, {{"img", picture}}, {.succ = shown});
}

void DialogAvatar::deletePicture() {
    const auto deleted = [this](const Reply&) {
        session.model.eventManager.call(Hub::updateSelfAvatar);
        const std::string& playerId = session.model.playerData.playerId;
        if (isPlainName(playerId))
            for (const char size : {'s', 'b'})
                engine().files.writable.deleteFile(
                    fmt::format("avatar/{}/{}_{}.jpg", size, playerId, picture));
        close();
    };
    sendMessage(Cmd::IMG_DEL, {{"img", picture}, {"site", place - 1}}, {.succ = deleted});
}
