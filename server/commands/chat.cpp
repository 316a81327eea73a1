// The world's chat, private messages and the inboxes.

#include "core/utf8.hpp"
#include "server/commands.hpp"
#include "server/messages.hpp"
#include "server/residents.hpp"

namespace {

constexpr int longestLine = 200;
enum Channel { news = 5, invites = 6, deals = 10 };

std::string checked(const Player& self, const World& world, const std::string& content) {
    refuseIf(self.state.silentUntil > world.now(), ErrorCode::PLAYER_IS_BAN_CHAT);
    refuseIf(content.empty() || UTF8::len(content) > longestLine, ErrorCode::TOO_LONG_DATA);
    return content;
}

Json readWorldChat(Player&, World& world, std::int64_t time) {
    return newerMessages(world, world.worldChat, time);
}

Json sayToWorld(Player& self, World& world, const std::string& content, int subId, std::int64_t time) {
    post(world, world.worldChat, messageOf(world, self, nullptr, checked(self, world, content), subId));
    return newerMessages(world, world.worldChat, time);
}

auto with(const std::string& otherId) {
    return [&otherId](const Message& message) { return message.fd == otherId || message.pd == otherId; };
}

Json readPrivate(Player& self, World& world, const std::string& otherId, std::int64_t time) {
    return newerMessages(world, self.talks, time, with(otherId));
}

Json sayTo(Player& self, World& world, const std::string& otherId, const std::string& content, int subId,
           std::int64_t time) {
    Player& other = world.player(otherId);
    refuseIf(&other == &self, ErrorCode::NO_PLAYER);
    const Message message = messageOf(world, self, &other, checked(self, world, content), subId);
    postTalk(world, self, message);
    postTalk(world, other, message);
    if (other.isResident()) answerTalk(world, other, self);
    return newerMessages(world, self.talks, time, with(otherId));
}

// The last message of each conversation.
Json readConversations(Player& self, World& world, std::int64_t time) {
    std::map<std::string, const Message*> latest;
    for (const auto& [id, message] : self.talks.all())
        latest[message.fd == self.data.playerId ? message.pd : message.fd] = &message;
    return newerMessages(world, self.talks, time, [&](const Message& message) {
        return latest[message.fd == self.data.playerId ? message.pd : message.fd] == &message;
    });
}

void deleteConversation(Player& self, World&, const std::string& otherId) {
    std::vector<std::int64_t> gone;
    for (const auto& [id, message] : self.talks.all())
        if (with(otherId)(message)) gone.push_back(id);
    for (const std::int64_t id : gone) self.talks.remove(id);
}

// Clients forget gifts when they end, so those that were not taken come again after each sign-in.
Json readInbox(Player& self, World& world, int channel, std::int64_t time) {
    const Shelf<Message>& inbox = channel == news ? self.news : self.invites;
    const bool giftsAgain = channel == news && self.firstTime("news");
    // All of them, as a gift may lie under much else.
    Json answer = newerMessages(
        world, inbox, giftsAgain ? 0 : time,
        [&](const Message& message) {
            return !giftsAgain || message.st == giftNews || std::stoll(message.id) > time;
        },
        inbox.all().size());
    answer["type"] = channel;
    return answer;
}

// The lists that are read where they belong.
Json readList(Player& self, World& world, int channel, std::int64_t time) {
    refuseIf(channel != deals, ErrorCode::SYS_MAIN);
    Json answer = newerMessages(world, self.deals, time);
    answer["type"] = channel;
    return answer;
}

}  // namespace

void chatCommands(Commands& commands) {
    commands.on(Cmd::GET_PUB_MEG, {"time"}, readWorldChat);
    // The home shows one line: the newest.
    commands.on(Cmd::GET_ONE_PUB_MEG, {"time"}, [](Player&, World& world, std::int64_t time) {
        chatter(world);
        return newerMessages(world, world.worldChat, time, {}, 1);
    });
    commands.on(Cmd::SEND_PUB_MEG, {"content", "subId", "time"}, sayToWorld);
    commands.on(Cmd::GET_ALL_PRI_MEG, {"time"}, readConversations);
    commands.on(Cmd::GET_ONE_PRI_MEG, {"otherId", "time"}, readPrivate);
    commands.on(Cmd::SEND_PRI_MEG, {"otherId", "content", "subId", "time"}, sayTo);
    commands.on(Cmd::DEL_PRI_MEG, {"otherId"}, deleteConversation);
    commands.on(Cmd::GET_FEED_MEG, {"typeId", "time"}, readInbox);
    commands.on(Cmd::GET_MEG, {"typeId", "time"}, readList);
}
