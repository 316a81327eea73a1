#include "config/config_stage.hpp"

const JjcRow* ConfigJjc::getVarByStepType(int step, int type) const {
    return first([&](const JjcRow& row) { return row.step == step && row.type == type; });
}
