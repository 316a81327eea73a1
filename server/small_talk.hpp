#pragma once

#include "server/world.hpp"

// What residents say. Their words stand in "talk.tsv"; they fit the hour, what was said to them, and what the
// player has just done.

// Somebody says something when the world's chat has been quiet for a while.
void chatter(World& world, Player& listener);
// Somebody answers what the player has told the world, unless players talk to each other there.
void answerWorld(World& world, Player& player, const Message& said);
// A resident answers what the player has told him alone.
void answerTalk(World& world, const Player& resident, Player& player, const Message& said);
// Answers take some seconds. Those that are due are given.
void passAnswers(World& world, Player& player);
