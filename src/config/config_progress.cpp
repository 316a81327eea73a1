#include "config/config_progress.hpp"

const SkillRow* ConfigSkill::getVarByLevelAndType(int step, int type) const {
    return first([&](const SkillRow& row) { return row.step == step && row.type == type; });
}
