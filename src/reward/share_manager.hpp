#pragma once

#include <string>

#include "core/events.hpp"

class Session;

namespace ShareManager {

// Where to: 1 a friend in WeChat, 2 the moments there, 3 a friend in QQ, 4 the space there.
enum Channel { wechatFriend = 1, wechatMoments, qqFriend, qqSpace };

// The post went out.
inline constexpr Event<> share_succ{"share_succ"};

// Hands a post over to the device. The player's first one is rewarded.
void share(Session& session, Channel channel, const std::string& title, const std::string& text,
           const std::string& link);

}  // namespace ShareManager
