#pragma once

#include <string_view>

// Numbers and names that many screens agree on.
namespace GameConst {

enum Sex { PLAYER_FEMALE = 1, PLAYER_MALE = 2 };

// Seconds in which a point of energy comes back.
inline constexpr int EXECUTION_RECOVER_TIME = 600;
inline constexpr int DEFAULT_DRESS = 10001;
// Seconds that a seal lasts.
inline constexpr int SEAL_TIME = 14400;
// The first of the three gifts for rating the game.
inline constexpr int commentGift = 112;

// The screens, as the panel manager opens them and as back buttons name where they lead.
enum PanelTag {
    FAM_TAG = 3205,
    EQUIP_GC_TAG = 3206,
    EQUIP_WASH_TAG = 3207,
    EQUIP_STRONG_TAG = 3208,
    SEAL_INVITE_TAG = 3209,
    SEAL_TAG = 3210,
    ROLE_PANEL_TAG = 3211,
    BAG_PANEL_TAG = 3212,
    FRIEND_PANEL_TAG = 3213,
    PRACTICE_INFO_PANEL_TAG = 3215,
    AVATAR_PANEL_TAG = 3217,
    ALCHEMY_PANEL_TAG = 3218,
    GATE_PANEL_TAG = 3220,
    ARENA_PANEL_TAG = 3221,
    SWEEP_PANEL_TAG = 3223,
    TALK_MENU_TAG = 3224,
    ROLE_QUENCHING_TAG = 3225,
    EXE_SELECT_TAG = 3229,
    SELF_INFO_TAG = 3231,
    ROLE_RENAME_TAG = 3232,
    TOP_PANEL_TAG = 3240,
    SHOP_PANEL_TAG = 3241,
    TASK_PANEL_TAG = 3242,
    AWARD_7_TAG = 3243,
    AWARD_PAY_TAG = 3244,
    AWARD_GIFT_TAG = 3247,
    AWARD_CDKEY_TAG = 3248,
    VIP_PANEL_TAG = 3249,
    ALCHEMY_SLAVE_TAG = 3303,
    FRIEND_SEARCH_TAG = 3305,
    SKILL_PANEL_TAG = 3306,
    ACTIVITY_PANEL_TAG = 3307,
    ACTIVITY_DRESS_TAG = 3308,
    ACTIVITY_LEVEL_TAG = 3309,
    ACTIVITY_LEVEL_DRESS_TAG = 3310,
    ACTIVITY_WORK_TAG = 3311,
    ACTIVITY_RECHARGE_TAG = 3312,
    ACTIVITY_CHILDRENS_DAY_TAG = 3313,
    PET_PANEL_TAG = 3400,
    PET_BUY_PANEL_TAG = 3401,
    EQUIP_MAKE_TAG = 3504,
    PARTY_JOIN_TAG = 3505,
};

// What the pet skills do: the `belong` of their rows.
enum PetSkill {
    PET_SKIL_ZHIMINGYIJI = 1,
    PET_SKIL_TIANSHENGSHENLI,
    PET_SKIL_FENGZHIJISU,
    PET_SKIL_SHIHUAJIFU,
    PET_SKIL_SHIXUEPAOXIAO,
    PET_SKIL_CHENGSHENGZHUIJI,
    PET_SKIL_LIAOYAKONGHE,
    PET_SKIL_XIXUE,
    PET_SKIL_XINGYUN,
    PET_SKIL_YUXUEFENZHAN,
    PET_SKIL_QISIHUISHENG,
    PET_SKIL_XISHENG,
    PET_SKIL_MIANLICANGDAO,
};

// What a player is short of, for the panel that shows where to get it.
enum Lack {
    LEACK_TYPE_TILI = 1,  // energy
    LEACK_TYPE_MONEY,
    LEACK_TYPE_GOLD,
    LEACK_TYPE_CUILIAN,  // for quenching
    LEACK_TYPE_SKILL,
    LEACK_TYPE_MED,  // pills for the meridians
    LEACK_TYPE_REALM,
    LEACK_TYPE_CAILIAO,  // for the furnace
    LEACK_TYPE_DANHUN,
    LEACK_TYPE_CHENGXINGSHI,
};

// What a player boasts of.
enum Share {
    SHARE_LEVEL_UP = 1,
    SHARE_TOP_MEDICINE,
    SHARE_ADDED_MEDICINE,
    SHARE_PVP_AWARD,
    SHARE_STEAL_MEDICINE,
    SHARE_PVE,
    SHARE_PVE_BOSS,
};

// An animation that several screens play: its export file, and the armature in it, which has the file's name.
struct Animation {
    std::string_view path;
    std::string_view name;

    constexpr Animation(std::string_view path)
        : path(path), name(path.substr(path.rfind('/') + 1, path.rfind('.') - path.rfind('/') - 1)) {}
};

inline constexpr Animation DEFAULT_MALE_SIT_AVATAR{"animation/character/nan/nan_chunzhilis_sit.csb"};
inline constexpr Animation DEFAULT_FEMALE_SIT_AVATAR{"animation/character/nv/nv_chunzhilis_sit.csb"};
inline constexpr Animation BTN_LIGHT_EFFECT{"animation/ui/lightEffect/lightEffect.csb"};
inline constexpr Animation BTN_SCROLL_EFFECT{"animation/ui/btnEffect/btnEffect.csb"};
inline constexpr Animation COST_EFFECT{"animation/ui/costEffect/costEffect.csb"};
inline constexpr Animation EQUIP_MAKE_EFFECT{"animation/ui/duanzao/duanzao.csb"};
inline constexpr Animation ALCHEMY_SLAVE_ANIMATION{"animation/alchemy/Alchemy_Slave_Animation.csb"};
inline constexpr Animation ALCHEMY_STOVE_ANIMATION{"animation/alchemy/Alchemy_Stove_Animation.csb"};
inline constexpr Animation ALCHEMY_START_ANIMATION{"animation/alchemy/Alchemy_Start_Animation.csb"};
inline constexpr Animation SEAL_CRY_MALE_ANIMATION{"animation/seal/seal_male/seal_male.csb"};
inline constexpr Animation SEAL_CRY_FEMALE_ANIMATION{"animation/seal/seal_female/seal_female.csb"};
inline constexpr Animation SEAL_REWARD_BALL_ANIMATION{
    "animation/seal/fengyin_jingyanqiu/fengyin_jingyanqiu.csb"};
inline constexpr Animation SEAL_REWARD_GET_ANIMATION{
    "animation/seal/fengyin_shoujingyan/fengyin_shoujingyan.csb"};
inline constexpr Animation QUENCHING_ANIMATION{"animation/ui/cuilian/cuilian/cuilian.csb"};
inline constexpr Animation QUENCHING_LEVEL_UP_ANIMATION{"animation/ui/cuilian/shengjie/shengjie.csb"};
inline constexpr Animation QUENCHING_ITEM_ANIMATION{"animation/ui/Quenching_Item_Animation.csb"};
inline constexpr Animation EQUIP_STRONG_ANIMATION{"animation/ui/equip/qianghua_cz/qianghua_cz.csb"};
inline constexpr Animation EQUIP_STRONG_SUCCEED_ANIMATION{"animation/ui/equip/qianghua/qianghua.csb"};
inline constexpr Animation DICE_ANIMATION{"animation/ui/Dice_Animation.csb"};
inline constexpr Animation BOX_ANIMATION{"animation/ui/Box_Animation.csb"};
inline constexpr Animation CAT_SHOP_ANIMATION{"animation/ui/shoumaimao/shoumaimao.csb"};
inline constexpr Animation TASK_OVER_ANIMATION{"animation/ui/Task_Over_Animation.csb"};
inline constexpr Animation LEVEL_UP_ANIMATION{"animation/ui/levelUp/levelUp.csb"};
inline constexpr Animation AWARD_ICON_ANIMATION{"animation/ui/Award_Icon_Animation.csb"};
inline constexpr Animation VIP_ANIMATION{"animation/ui/vip/vip.csb"};
inline constexpr Animation CHAT_ANIMATION{"animation/ui/Chat_Animation.csb"};
inline constexpr Animation BUBBLE_ANIMATION{"animation/bubble/Bubble_Animation.csb"};
inline constexpr Animation CHAT_RECORD_ANIMATION{"animation/ui/Chat_Record_Animation.csb"};
inline constexpr Animation JJC_REWARD_ANIMATION{"animation/ui/jingjichangjl/jingjichangjl.csb"};
inline constexpr Animation XG_BAOZHA_ANIMATION{"animation/ui/hulbaozha/hulbaozha.csb"};
inline constexpr Animation TASK_ITEM_ANIMATION{"animation/ui/Task_Item_Animation.csb"};
inline constexpr Animation MINING_ANIMATION{"animation/mining/wakuang/wakuang.csb"};
inline constexpr Animation MINING_FINISHED_ANIMATION{
    "animation/mining/kuangshi_chengshu/kuangshi_chengshu.csb"};
inline constexpr Animation MINING_GROW_ANIMATION{"animation/mining/kuangshi_shan/kuangshi_shan.csb"};
inline constexpr Animation PARTY_PEACH_ANIMATION{"animation/ui/party/peach/peach.csb"};

}  // namespace GameConst
