#include "shell/buff_cell.hpp"

#include <algorithm>

#include "engine/engine.hpp"
#include "engine/ui/image.hpp"

NodeRef createBuffCell(const Buff& buff, Seconds now) {
    if (buff.endTime <= now) return nullptr;
    const NodeRef cell = engine().layouts.load("ui/BuffCell.csb");
    const auto show = [&cell](std::string_view name, const std::string& picture) {
        if (auto* image = cell->find<Image>(name)) image->setPicture("ui/ui_res/" + picture + "_img.png");
    };
    const auto showKind = [&](const std::string& icon, const std::string& words) {
        show("doanngo_img", icon);
        show("doanngo_ti", words);
        show("doanngo_num", words + "_" + std::to_string(buff.val));
    };
    if (buff.type == 6) showKind("duanwu_yinbi", "duanwu_yinbi_yinbi");
    if (buff.type == 7) showKind("duanwu_exp", "duanwu_exp_jingyan");
    return cell;
}

bool haveDoanngoBuff(const std::vector<Buff>& buffs, Seconds now) {
    return std::any_of(buffs.begin(), buffs.end(), [now](const Buff& buff) { return buff.endTime > now; });
}
