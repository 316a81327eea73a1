// Friends are asked for something. Who answers does what is asked: see home.cpp, and the feature's own file.

#include "server/commands.hpp"
#include "server/messages.hpp"

void invitationCommands(Commands& commands) {
    using Friends = std::vector<std::string>;
    commands.on(Cmd::INVITE_OPEN, {"otherIds", "type"},
                [](Player& self, World& world, const Friends& otherIds, int type) {
                    refuseIf(self.data.box <= 0, ErrorCode::OTHER_INVITE_BOX_NULL);
                    invite(world, self, otherIds, type == 1, openMyBox, "我家来了个宝箱，快来开！");
                });
    commands.on(Cmd::INVITE_LIKE, {"otherIds", "type"},
                [](Player& self, World& world, const Friends& otherIds, int type) {
                    invite(world, self, otherIds, type == 1, praiseMe, "来我的洞府坐坐，顺手点个赞吧。");
                });
    commands.on(Cmd::EQUIP_MAKE_INVITE, {"otherIds", "type"},
                [](Player& self, World& world, const Friends& otherIds, int type) {
                    invite(world, self, otherIds, type == 1, helpForge, "我正要锻造，来助我一臂之力吧！");
                });
}
