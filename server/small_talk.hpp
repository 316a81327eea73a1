#pragma once

#include <string>

#include "server/world.hpp"

// What residents say. Their words stand in "talk.tsv"; they fit the hour, what was said to them, and what the
// player has just done.

// To whom: "to" of that table. The guild is the player's.
namespace Talk {
inline constexpr char toPlayer[] = "player", toWorld[] = "world", toParty[] = "party";
}

// Somebody says something when a chat has been quiet for a while; and what others have said while nobody was
// there is made up for.
void chatter(World& world, Player& listener, const std::string& to);
// Somebody answers what the player has told all, unless players talk to each other there.
void answerAll(World& world, Player& player, const Message& said, const std::string& to);
// A resident answers what the player has told him alone.
void answerTalk(World& world, const Player& resident, Player& player, const Message& said);
// Answers take some seconds. Those that are due are given.
void passAnswers(World& world, Player& player);
