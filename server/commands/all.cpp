#include "server/commands.hpp"

// Each file of this folder has one of these.
void sessionCommands(Commands& commands);
void friendCommands(Commands& commands);
void chatCommands(Commands& commands);
void homeCommands(Commands& commands);
void practiceCommands(Commands& commands);
void furnaceCommands(Commands& commands);
void pillCommands(Commands& commands);
void rewardCommands(Commands& commands);
void cultivationCommands(Commands& commands);
void stageCommands(Commands& commands);
void arenaCommands(Commands& commands);
void duelCommands(Commands& commands);
void mineCommands(Commands& commands);
void sealCommands(Commands& commands);
void gearCommands(Commands& commands);
void petCommands(Commands& commands);
void paymentCommands(Commands& commands);
void taskCommands(Commands& commands);
void activityCommands(Commands& commands);
void rankingCommands(Commands& commands);
void partyCommands(Commands& commands);
void partyGiftCommands(Commands& commands);
void partyWarCommands(Commands& commands);
void forgeCommands(Commands& commands);
void boxCommands(Commands& commands);
void shopCommands(Commands& commands);
void profileCommands(Commands& commands);
void invitationCommands(Commands& commands);
void marketCommands(Commands& commands);
void festivalCommands(Commands& commands);

void registerCommands(Commands& commands) {
    sessionCommands(commands);
    friendCommands(commands);
    chatCommands(commands);
    homeCommands(commands);
    practiceCommands(commands);
    furnaceCommands(commands);
    pillCommands(commands);
    rewardCommands(commands);
    cultivationCommands(commands);
    stageCommands(commands);
    arenaCommands(commands);
    duelCommands(commands);
    mineCommands(commands);
    sealCommands(commands);
    gearCommands(commands);
    petCommands(commands);
    paymentCommands(commands);
    taskCommands(commands);
    activityCommands(commands);
    rankingCommands(commands);
    partyCommands(commands);
    partyGiftCommands(commands);
    partyWarCommands(commands);
    forgeCommands(commands);
    boxCommands(commands);
    shopCommands(commands);
    profileCommands(commands);
    invitationCommands(commands);
    marketCommands(commands);
    festivalCommands(commands);
}
