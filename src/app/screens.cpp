#include "app/screens.hpp"

#include "arena/arena_scene.hpp"
#include "arena/reward_panel.hpp"
#include "bag/bag_panel.hpp"
#include "climb/gate_panel.hpp"
#include "climb/pve_map_scene.hpp"
#include "climb/sweep_panel.hpp"
#include "dialog/dialog_attire.hpp"
#include "dialog/dialog_avatar.hpp"
#include "dialog/dialog_gm.hpp"
#include "dialog/dialog_invite.hpp"
#include "dialog/dialog_quantity.hpp"
#include "dialog/dialog_setting.hpp"
#include "dialog/dialog_sign.hpp"
#include "doors/bag.hpp"
#include "doors/climb.hpp"
#include "doors/dialog.hpp"
#include "doors/events.hpp"
#include "doors/gear.hpp"
#include "doors/guide.hpp"
#include "doors/guild.hpp"
#include "doors/home.hpp"
#include "doors/idle.hpp"
#include "doors/market.hpp"
#include "doors/pets.hpp"
#include "doors/reward.hpp"
#include "doors/rise.hpp"
#include "doors/role.hpp"
#include "doors/shop.hpp"
#include "doors/talk.hpp"
#include "doors/task.hpp"
#include "doors/visit.hpp"
#include "events/activity_panel.hpp"
#include "events/award_7.hpp"
#include "events/award_cd_key.hpp"
#include "events/award_gift.hpp"
#include "events/award_pay.hpp"
#include "events/blow_bubbles.hpp"
#include "events/dress_reward_panel.hpp"
#include "events/reward_panels.hpp"
#include "events/spotter_panel.hpp"
#include "events/top.hpp"
#include "events/work_reward_panel.hpp"
#include "gear/equip_gc_ui.hpp"
#include "gear/equip_make.hpp"
#include "gear/equip_select_panel.hpp"
#include "gear/equip_strong_ui.hpp"
#include "gear/equip_wash_ui.hpp"
#include "gear/quenching.hpp"
#include "guide/guide_scene.hpp"
#include "guild/party_info_ui.hpp"
#include "guild/party_join_ui.hpp"
#include "guild/party_main_ui.hpp"
#include "guild/war/party_war_main_ui.hpp"
#include "guild/war/party_war_report_info_ui.hpp"
#include "guild/war/party_war_report_ui.hpp"
#include "home/fam_ui.hpp"
#include "home/home_scene.hpp"
#include "idle/alchemy.hpp"
#include "idle/alchemy_slave.hpp"
#include "idle/exe_panel.hpp"
#include "idle/exe_tip_panel.hpp"
#include "idle/exe_type_panel.hpp"
#include "idle/mining_other_ui.hpp"
#include "idle/mining_ui.hpp"
#include "idle/practice_info_panel.hpp"
#include "idle/rob_ui.hpp"
#include "idle/seal_in_main_ui.hpp"
#include "idle/seal_invite_ui.hpp"
#include "idle/seal_ui.hpp"
#include "market/trade_other_shop.hpp"
#include "market/trade_panel.hpp"
#include "pets/pet_buy_panel.hpp"
#include "pets/pet_panel.hpp"
#include "pets/pet_select_panel.hpp"
#include "reward/dialog_award.hpp"
#include "reward/dialog_award7.hpp"
#include "reward/dialog_share.hpp"
#include "reward/lack_panel.hpp"
#include "rise/skill_panel.hpp"
#include "rise/vip_panel.hpp"
#include "role/avatar_panel.hpp"
#include "role/rename_ui.hpp"
#include "role/role_info.hpp"
#include "role/role_panel.hpp"
#include "role/self_info.hpp"
#include "shop/shop.hpp"
#include "talk/chat_channels.hpp"
#include "talk/chat_list.hpp"
#include "talk/friend_panel.hpp"
#include "talk/friend_search.hpp"
#include "talk/msg_invite.hpp"
#include "talk/msg_menu.hpp"
#include "talk/msg_news.hpp"
#include "task/task_panel.hpp"
#include "visit/other_scene.hpp"

// The one place that knows every feature: a line for each screen.
const Screens& allScreens() {
    static const Screens screens = [] {
        Screens screens;
        screens.add<BagPanel>(Doors::BagPanel);
        screens.add<GatePanel>(Doors::GatePanel);
        screens.add<PveMapScene>(Doors::PveMapScene);
        screens.add<SweepPanel>(Doors::SweepPanel);
        screens.add<ArenaScene>(Doors::ArenaScene);
        screens.add<RewardPanel>(Doors::RewardPanel);
        screens.add<DialogBuyItem>(Doors::DialogBuyItem);
        screens.add<DialogExchangeItem>(Doors::DialogExchangeItem);
        screens.add<DialogPartyItem>(Doors::DialogPartyItem);
        screens.add<DialogSellItem>(Doors::DialogSellItem);
        screens.add<DialogBuyAttire>(Doors::DialogBuyAttire);
        screens.add<DialogExchangeAttire>(Doors::DialogExchangeAttire);
        screens.add<DialogInvite>(Doors::DialogInvite);
        screens.add<DialogInvite>(Doors::MiningInvite);
        screens.add<DialogSetting>(Doors::DialogSetting);
        screens.add<DialogAvatar>(Doors::DialogAvatar);
        screens.add<DialogSign>(Doors::DialogSign);
        screens.add<DialogGm>(Doors::DialogGm);
        screens.add<DialogShare>(Doors::DialogShare);
        screens.add<DialogAward>(Doors::DialogAward);
        screens.add<DialogAward7>(Doors::DialogAward7);
        screens.add<SpotterPanel>(Doors::SpotterPanel);
        screens.add<BlowBubbles>(Doors::BlowBubbles);
        screens.add<Award7>(Doors::Award7);
        screens.add<AwardPay>(Doors::AwardPay);
        screens.add<AwardGift>(Doors::AwardGift);
        screens.add<AwardCDKey>(Doors::AwardCDKey);
        screens.add<Top>(Doors::Top);
        screens.add<ActivityPanel>(Doors::ActivityPanel);
        screens.add<LevelRewardPanel>(Doors::LevelRewardPanel);
        screens.add<DressRewardPanel>(Doors::DressRewardPanel);
        screens.add<UpgradeRewardPanel>(Doors::UpgradeRewardPanel);
        screens.add<WorkRewardPanel>(Doors::WorkRewardPanel);
        screens.add<RechargeRewardPanel>(Doors::RechargeRewardPanel);
        screens.add<ChildrensDayRewardPanel>(Doors::ChildrensDayRewardPanel);
        screens.add<EquipGCUI>(Doors::EquipGCUI);
        screens.add<EquipSelectPanel>(Doors::EquipSelectPanel);
        screens.add<EquipStrongUI>(Doors::EquipStrongUI);
        screens.add<EquipWashUI>(Doors::EquipWashUI);
        screens.add<EquipMake>(Doors::EquipMake);
        screens.add<Quenching>(Doors::Quenching);
        screens.add<GuideScene>(Doors::GuideScene);
        screens.add<PartyMainUI>(Doors::PartyMainUI);
        screens.add<PartyJoinUI>(Doors::PartyJoinUI);
        screens.add<PartyInfoUI>(Doors::PartyInfoUI);
        screens.add<PartyWarReportUI>(Doors::PartyWarReportUI);
        screens.add<PartyWarReportInfoUI>(Doors::PartyWarReportInfoUI);
        screens.add<PartyWarMainUI>(Doors::PartyWarMainUI);
        screens.add<FamUI>(Doors::FamUI);
        screens.add<HomeScene>(Doors::HomeScene);
        screens.add<Alchemy>(Doors::Alchemy);
        screens.add<AlchemySlave>(Doors::AlchemySlave);
        screens.add<MiningUI>(Doors::MiningUI);
        screens.add<MiningOtherUI>(Doors::MiningOtherUI);
        screens.add<RobUI>(Doors::RobUI);
        screens.add<SealUI>(Doors::SealUI);
        screens.add<SealInviteUI>(Doors::SealInviteUI);
        screens.add<SealInMainUI>(Doors::SealInMainUI);
        screens.add<ExePanel>(Doors::ExePanel);
        screens.add<ExeTypePanel>(Doors::ExeTypePanel);
        screens.add<ExeTypePanel>(Doors::AcceptPractice);
        screens.add<ExeTipPanel>(Doors::ExeTipPanel);
        screens.add<PracticeInfoPanel>(Doors::PracticeInfoPanel);
        screens.add<TradePanel>(Doors::TradePanel);
        screens.add<TradeOtherShop>(Doors::TradeOtherShop);
        screens.add<PetPanel>(Doors::PetPanel);
        screens.add<PetBuyPanel>(Doors::PetBuyPanel);
        screens.add<PetSelectPanel>(Doors::PetSelectPanel);
        screens.add<LackPanel>(Doors::LackPanel);
        screens.add<SkillPanel>(Doors::SkillPanel);
        screens.add<VipPanel>(Doors::Vip);
        screens.add<RoleInfo>(Doors::RoleInfo);
        screens.add<RolePanel>(Doors::RolePanel);
        screens.add<AvatarPanel>(Doors::AvatarPanel);
        screens.add<SelfInfo>(Doors::SelfInfo);
        screens.add<RenameUI>(Doors::RenameUI);
        screens.add<Shop>(Doors::Shop);
        screens.add<MsgMenu>(Doors::MsgMenu);
        screens.add<ChatWorld>(Doors::ChatWorld);
        screens.add<ChatParty>(Doors::ChatParty);
        screens.add<ChatOther>(Doors::ChatOther);
        screens.add<ChatList>(Doors::ChatList);
        screens.add<MsgInvite>(Doors::MsgInvite);
        screens.add<MsgNews>(Doors::MsgNews);
        screens.add<Friend>(Doors::Friend);
        screens.add<FriendSearch>(Doors::FriendSearch);
        screens.add<TaskPanel>(Doors::TaskPanel);
        screens.add<OtherScene>(Doors::OtherScene);
        return screens;
    }();
    return screens;
}
