#include "visit/invitation.hpp"

#include <nlohmann/json.hpp>

#include "data/cached_list_files.hpp"
#include "data/model.hpp"

Json answerInvitation(Model& model, const OtherPlayer& player) {
    Json message = {{"otherId", player.playerId}};
    if (player.msgId.empty()) return message;
    message["id"] = player.msgId;
    auto& inbox = model.inbox.msgInviteData;
    if (inbox.eraseIf([&](const Message& invitation) { return invitation.id == player.msgId; })) inbox.save();
    return message;
}
