#pragma once

#include <string>

#include "config/tables.hpp"
#include "data/person.hpp"
#include "data/player_data.hpp"

// Sealing other players.
namespace SealRules {
inline constexpr int leastLevel = 10;  // of both
inline constexpr int mostLevelsBelow = 15;
inline constexpr int sealsADay = 5;
}  // namespace SealRules

// The altar has five seats, which open with the player's level.
inline constexpr int sealSeats = 5;
int getSeatLevel(int site);
bool isSeatOpen(const PlayerData& player, int site);

// What a wish to seal somebody leads to: a refusal, or a question and the seat.
struct SealOffer {
    std::string refusal;  // a finished text; empty when it can be done
    std::string question;
    int site = 0;
};
// Site 0 takes the first free seat.
SealOffer offerSeal(const PlayerData& player, const Person& target, int site, const ConfigLanguage& texts);

// Whether somebody holds the player now.
bool isSealed(const PlayerData& player, Seconds now);
void freeFromSeal(PlayerData& player);

// When a seal ends that began at `occupyTime`; the server doesn't always say.
Seconds getReleaseTime(Seconds occupyTime, Seconds releaseTime);
bool hasSealReward(const PlayerData& player, Seconds now);
// What a seal has earned so far.
int sealExp(const PlayerData& player, const Captive& captive, const ConfigPlayerLevel& levels, Seconds now);
int sealMoney(const PlayerData& player, const Captive& captive, Seconds now);
