#include "server/small_talk.hpp"

#include <fmt/chrono.h>

#include <algorithm>

#include "core/string_utils.hpp"
#include "server/messages.hpp"
#include "server/server_tables.hpp"

namespace {

constexpr char toWorld[] = "world", toPlayer[] = "player";
constexpr int answersADay = 30;  // of each resident to each player, and of all to what he tells the world

int hourOf(Seconds time) { return fmt::localtime(std::time_t(time)).tm_hour; }

std::vector<const Message*> lastLines(const Shelf<Message>& lines, size_t most) {
    std::vector<const Message*> last;
    for (auto line = lines.all().rbegin(); line != lines.all().rend() && last.size() < most; ++line)
        last.push_back(&line->second);
    return last;
}

// Nobody repeats what was said of late.
bool wasSaid(const Shelf<Message>& lines, const std::string& text) {
    const auto last = lastLines(lines, 40);
    return std::any_of(last.begin(), last.end(), [&](const Message* line) { return line->ct == text; });
}

bool holdsOne(const std::string& said, const std::string& words) {
    const std::vector<std::string> all = StringUtils::split(words, "|");
    return std::any_of(all.begin(), all.end(),
                       [&](const std::string& word) { return said.find(word) != said.npos; });
}

// The player has done something that nobody has spoken of.
bool hasNews(const World& world, const Player& player) {
    constexpr Seconds fresh = 600;
    return !player.state.deed.empty() && world.now() - player.state.deedTime < fresh;
}

// Empty when nothing fits. What the player has done is spoken of once.
std::string words(World& world, Player& player, const char* to, const std::string& said,
                  const Shelf<Message>& lines) {
    const int hour = hourOf(world.now());
    const bool isNews = hasNews(world, player);
    std::vector<const TalkRow*> fitting;
    for (const TalkRow* row : world.rules.talk.all()) {
        const bool goesOn =
            fitting.empty() || (row->words == fitting.front()->words && row->deed == fitting.front()->deed);
        if (row->to == to && goesOn && hour >= row->from && hour < row->until &&
            (row->words.empty() || holdsOne(said, row->words)) &&
            (row->deed.empty() || (isNews && row->deed == player.state.deed)) && !wasSaid(lines, row->text))
            fitting.push_back(row);
    }
    if (fitting.empty()) return "";
    const TalkRow& chosen = *fitting[world.random.between(0, int(fitting.size()) - 1)];
    if (!chosen.deed.empty()) player.state.deed.clear();
    std::string text = chosen.text;
    if (const size_t name = text.find('&'); name != text.npos) text.replace(name, 1, player.data.name);
    return text;
}

std::string heard(const Message& said) { return said.isVoice() ? "[语音]" : said.ct; }

const Player* anyResident(World& world) {
    for (const Player* somebody : world.search({.most = 5}))
        if (somebody->isResident()) return somebody;
    return nullptr;
}

// In place of what he was about to say.
void answer(World& world, Player& player, Answer answer, int slowest) {
    constexpr int quickest = 3;
    const std::string count = "talk " + (answer.toWorld ? toWorld : answer.playerId);
    if (answer.text.empty() || player.countToday(count) >= answersADay) return;
    player.limitToday(count, answersADay, ErrorCode::SYS_MAIN);
    answer.time = world.now() + world.random.between(quickest, slowest);
    std::erase_if(player.state.answers, [&](const Answer& other) {
        return other.toWorld == answer.toWorld && (answer.toWorld || other.playerId == answer.playerId);
    });
    player.state.answers.push_back(std::move(answer));
}

}  // namespace

void chatter(World& world, Player& listener) {
    const bool isNight = hourOf(world.now()) < 5;
    const Seconds quiet = isNight ? 600 : 120;
    const auto& lines = world.worldChat.all();
    if (!lines.empty() && world.now() - lines.rbegin()->second.time() < quiet) return;
    const Player* speaker = anyResident(world);
    if (!speaker) return;
    // Now and then his own saying.
    const ResidentRow* row = world.rules.resident.getVarByCustom(&ResidentRow::name, speaker->data.name);
    const bool own = row && !hasNews(world, listener) && world.random.between(1, 3) == 1 &&
                     !wasSaid(world.worldChat, row->talk);
    const std::string text = own ? row->talk : words(world, listener, toWorld, "", world.worldChat);
    if (!text.empty()) post(world, world.worldChat, messageOf(world, *speaker, nullptr, text));
}

void answerWorld(World& world, Player& player, const Message& said) {
    constexpr int slowest = 12;
    for (const Message* line : lastLines(world.worldChat, 6)) {
        const Player* speaker = world.look(line->fd);
        if (speaker && speaker != &player && !speaker->isResident()) return;
    }
    if (const Player* resident = anyResident(world))
        answer(world, player,
               {.playerId = resident->data.playerId,
                .text = words(world, player, toPlayer, heard(said), world.worldChat),
                .toWorld = true},
               slowest);
}

void answerTalk(World& world, const Player& resident, Player& player, const Message& said) {
    constexpr int slowest = 8;
    answer(world, player,
           {.playerId = resident.data.playerId,
            .text = words(world, player, toPlayer, heard(said), player.talks)},
           slowest);
}

void passAnswers(World& world, Player& player) {
    std::vector<Answer>& answers = player.state.answers;
    const auto due = std::stable_partition(answers.begin(), answers.end(),
                                           [&](const Answer& answer) { return answer.time > world.now(); });
    for (auto answer = due; answer != answers.end(); ++answer) {
        const Player* resident = world.look(answer->playerId);
        if (!resident) continue;
        if (answer->toWorld)
            post(world, world.worldChat, messageOf(world, *resident, nullptr, answer->text));
        else
            postTalk(world, player, messageOf(world, *resident, &player, answer->text));
    }
    answers.erase(due, answers.end());
}
