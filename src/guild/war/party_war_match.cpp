#include "guild/war/party_war_match.hpp"

#include <array>

#include "doors/guild.hpp"
#include "engine/ui/image.hpp"
#include "engine/ui/label.hpp"
#include "shell/press.hpp"
#include "shell/session.hpp"

void showGuildPortrait(Session& session, Node& portrait, const WarGuild& guild) {
    session.avatars.setAvatar(static_cast<Image&>(portrait), guild.playerId, guild.img, guild.sex);
    onPress(portrait, rowPress,
            [&session, tongId = guild.tongId] { session.panels.popUIToRoot(Doors::PartyInfoUI, tongId); });
}

void showWarMatch(Session& session, Node& row, const WarMatch& match, bool ownFirst) {
    struct Side {
        WarGuild guild;
        int count;
        bool won;
    };
    std::array sides{Side{{.tongId = match.tong1,
                           .name = match.name1,
                           .level = match.level1,
                           .playerId = match.playerId1,
                           .img = match.img1,
                           .sex = match.sex1},
                          match.count1,
                          match.winTong == 1},
                     Side{{.tongId = match.tong2,
                           .name = match.name2,
                           .level = match.level2,
                           .playerId = match.playerId2,
                           .img = match.img2,
                           .sex = match.sex2},
                          match.count2,
                          match.winTong != 1}};
    if (ownFirst && match.tong2 == session.model.playerData.tongId) std::swap(sides[0], sides[1]);
    for (const int number : {1, 2}) {
        const auto& [guild, count, won] = sides[size_t(number - 1)];
        const auto part = [&, end = std::to_string(number)](const char* name) {
            return row.find(name + end);
        };
        showGuildPortrait(session, *part("iv_avatar_"), guild);
        static_cast<Image*>(part("img_result_"))
            ->setPicture(won ? "ui/ui_res/menpaizhan_sheng.png" : "ui/ui_res/menpaizhan_bai.png");
        static_cast<Label*>(part("txt_name_"))->setText(guild.name);
        static_cast<Label*>(part("txt_level_"))->setText(session.getText("party_level", guild.level));
        static_cast<Label*>(part("txt_amount_"))->setText(session.getText("party_people", count));
    }
}
