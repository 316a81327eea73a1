#include "visit/invitation.hpp"

#include <nlohmann/json.hpp>

#include "data/cached_list_files.hpp"
#include "data/model.hpp"

Json messageTo(const OtherPlayer& player) {
    Json message = {{"otherId", player.playerId}};
    if (!player.msgId.empty()) message["id"] = player.msgId;
    return message;
}

void dropInvitation(Model& model, const std::string& msgId) {
    auto& inbox = model.inbox.msgInviteData;
    if (!msgId.empty() && inbox.eraseIf([&](const Message& invitation) { return invitation.id == msgId; }))
        inbox.save();
}
