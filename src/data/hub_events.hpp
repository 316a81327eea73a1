#pragma once

#include "core/event_manager.hpp"

// What the player's state and the road to the server call on the hub: somebody shows it, if he is there.
// Names of a feature's own stand in its folder, and in its header of doors when others call them.
namespace Hub {

inline constexpr HubEvent<> updateHomeScene{"updateHomeScene"};  // its marks, name and header
inline constexpr HubEvent<> updateMoreRequest{"updateMoreRequest"};
inline constexpr HubEvent<> assistUpdate{"assistUpdate"};  // how many help at the forge

// Friends and messages. A bool says whether something new waits.
inline constexpr HubEvent<int> updateFriend{"updateFriend"};  // 1 one was added, 2 removed
inline constexpr HubEvent<> updateFriendRequest{"updateFriendRequest"};
inline constexpr HubEvent<int> updateTalkMenu{"updateTalkMenu"};  // its row
inline constexpr HubEvent<bool> updateTalkPrivate{"updateTalkPrivate"};
inline constexpr HubEvent<bool> updateMsgInvite{"updateMsgInvite"};
inline constexpr HubEvent<bool> updateMsgNews{"updateMsgNews"};

inline constexpr HubEvent<> trade_update_record{"trade_update_record"};  // the market's log was asked for

inline constexpr HubEvent<> party_peach_news_update{"party_peach_news_update"};

}  // namespace Hub
