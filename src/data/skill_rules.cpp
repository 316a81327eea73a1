#include "data/skill_rules.hpp"

int checkSkillLearnId(int type, const PlayerData& player, const ConfigSkill& skills) {
    int learned = 0;
    for (const int id : player.skills)
        if (const SkillRow* skill = skills.getVarById(id); skill && skill->type == type) learned = id;
    return learned;
}

const SkillRow* nextSkill(int type, const PlayerData& player, const ConfigSkill& skills) {
    const SkillRow* learned = skills.getVarById(checkSkillLearnId(type, player, skills));
    return skills.getVarByLevelAndType(learned ? learned->step + 1 : 1, type);
}
