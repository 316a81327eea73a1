#include "visit/invitation.hpp"

#include <nlohmann/json.hpp>

#include "data/cached_list_files.hpp"
#include "data/model.hpp"

Json messageTo(const OtherPlayer& player) {
    Json message = {{"otherId", player.playerId}};
    if (!player.msgId.empty()) message["id"] = player.msgId;
    return message;
}

bool dropInvitation(Model& model, const std::string& playerId, Invitation kind) {
    auto& inbox = model.inbox.msgInviteData;
    const bool wasThere = inbox.eraseIf(
        [&](const Message& invitation) { return invitation.sender == playerId && invitation.kind == kind; });
    if (wasThere) inbox.save();
    return wasThere;
}
