#pragma once

#include <string_view>

// The widgets that the first-play guide points at. The screen that builds one registers it under this name.
namespace NodeName {

inline constexpr std::string_view BALL_PRACTICE_BTN = "ball_practice_btn",
                                  END_PRACTICE_BTN = "end_practice_btn", HOME_BATTLE_BTN = "home_battle_btn",
                                  PVE_FIGHT_BTN = "pve_fight_btn", FIRST_MONSTER_BTN = "first_monster_btn",
                                  SECOND_MONSTER_BTN = "second_monster_btn",
                                  LEAVE_BATTLE_BTN = "leave_battle_btn", BACK_HOME_BTN = "back_home_btn",
                                  HOME_ROLE_BTN = "home_role_btn", DRESS_ICON = "dress_icon",
                                  CHANGE_DRESS_BTN = "change_dress_btn", NEXT_DRESS_ICON = "next_dress_icon",
                                  START_CHANGE_BTN = "start_change_btn", CLOSE_DRESS_BTN = "close_dress_btn",
                                  CLOSE_ROLE_BTN = "close_role_btn",
                                  START_PRACTICE_BTN = "start_practice_btn",
                                  DOUBLE_PRACTICE_BTN = "double_practice_btn",
                                  ROLE_PRACTICE_BTN = "role_practice_btn",
                                  TIME_PRACTICE_BTN = "time_practice_btn",
                                  EIGHT_PRACTICE_BTN = "eight_practice_btn", HOME_PET_BTN = "home_pet_btn",
                                  GOING_PET_BTN = "going_pet_btn", BUY_PET_BTN = "buy_pet_btn",
                                  CHECK_PET_BTN = "check_pet_btn", SET_PET_FIGHT_BTN = "set_pet_fight_btn",
                                  CLOSE_PET_INFO_BTN = "close_pet_info_btn",
                                  CLOSE_PET_LIST_BTN = "close_pet_list_btn", FIRST_PET_BTN = "first_pet_btn",
                                  DANLU_BTN = "danlu_btn", START_ALCHEMY_BTN = "start_alchemy_btn";

}  // namespace NodeName
