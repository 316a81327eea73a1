#include "data/message.hpp"

#include <algorithm>

#include "core/string_utils.hpp"

Seconds Message::time() const {
    return Seconds(std::clamp(StringUtils::number(ti).value_or(0), 0.0, 0x1p53) / 1000);
}

int Message::voiceLen() const {
    const size_t end = ct.find('&');
    if (end == std::string::npos) return 0;
    constexpr int longest = 60;
    return std::clamp(
        StringUtils::toInt(StringUtils::number(std::string_view(ct).substr(0, end)).value_or(0)), 0, longest);
}

std::string Message::voiceUrl() const { return ct.substr(ct.find('&') + 1); }

bool Message::isVoiceOn(const std::string& playerFiles) const {
    const std::string url = voiceUrl(), folder = playerFiles + fd + "/voice/";
    return url.starts_with(folder) && url.find_first_of("/?#%\\", folder.size()) == url.npos;
}

Person senderOf(const Message& message) {
    return {.playerId = message.fd,
            .name = message.fn,
            .sex = message.fs,
            .level = message.fl,
            .img = message.fi};
}

Person receiverOf(const Message& message) {
    return {.playerId = message.pd,
            .name = message.pn,
            .sex = message.ps,
            .level = message.pl,
            .img = message.pi};
}
