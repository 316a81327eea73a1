#include "shell/cells.hpp"

#include "config/config_equipment.hpp"
#include "config/config_item.hpp"
#include "config/config_pet.hpp"
#include "shell/colors.hpp"
#include "shell/labels.hpp"
#include "shell/rich_label.hpp"
#include "shell/session.hpp"

template <class Widget, class Fill>
static void with(Node& row, std::string_view name, Fill fill) {
    if (auto* part = row.find<Widget>(name)) fill(*part);
}

static void write(Node& row, std::string_view name, const std::string& text) {
    with<Label>(row, name, [&](Label& label) { label.setText(text); });
}

void showPerson(Session& session, Node& row, const Person& person) {
    with<Image>(row, "img_avatar", [&](Image& view) {
        session.avatars.setAvatar(view, person.playerId, person.img, person.sex, true);
    });
    with<Image>(row, "img_sex", [&](Image& image) { setSex(image, person.sex); });
    write(row, "txt_name", person.name);
    with<Label>(row, "txt_level", [&](Label& label) { setLevel(label, person.level); });
    with<Label>(row, "txt_sign", [&](Label& label) { setSign(label, person.sign, session.tables.language); });
    with<Label>(row, "txt_dist", [&](Label& label) { setDist(label, person.dist); });
}

std::string petFrame(int grow, const ConfigPetGrow& table) {
    return "ui/ui_res/chongwu_gezi_kuang_" + std::to_string(table.getIdByGrow(grow).value_or(1)) + "_img.png";
}

void showPet(const Session& session, Node& row, const Pet& pet) {
    const Tables& tables = session.tables;
    const PetRow* kind = tables.pet.getVarById(pet.roleId);
    with<Image>(row, "icon",
                [&](Image& image) { image.setPicture(kind ? "pet/small/icon_" + kind->pic + ".png" : ""); });
    with<Image>(row, "frame", [&](Image& image) { image.setPicture(petFrame(pet.grow, tables.petGrow)); });
    with<Image>(row, "flag", [&](Image& image) {
        image.setVisible(pet.status > 0);
        if (pet.status > 0)
            image.setPicture("ui/ui_res/chongwu_chuzhan" + std::to_string(pet.status) + "_img.png");
    });
    write(row, "txt_name", kind ? kind->name : "");
    with<Label>(row, "txt_level", [&](Label& label) { setLevel(label, pet.level); });
    with<Label>(row, "txt_grow", [&](Label& label) { setPetGrowTxt(label, pet.grow, tables.petGrow); });
    const PetValues values = getTotalPetHpApSpCrit(pet, tables.petSkill);
    write(row, "txt_hp", std::to_string(int(values.hp)));
    write(row, "txt_attack", std::to_string(int(values.attack)));
    write(row, "txt_speed", std::to_string(int(values.speed)));
    std::vector<Image*> stars;
    for (int i = 1; i <= 5; ++i)
        with<Image>(row, "star" + std::to_string(i), [&](Image& star) { stars.push_back(&star); });
    setPetStarImg(pet.sl, stars, false, pet.low);
}

static void showCell(Node& cell, int quality, const std::string& icon, int count, const std::string& name) {
    with<Image>(cell, "slot", [&](Image& slot) {
        slot.setPicture("ui/kit/slot_" + std::to_string(std::clamp(quality, 1, 5)));
    });
    with<Image>(cell, "icon", [&](Image& image) { image.setPicture(icon); });
    write(cell, "txt_count", count > 0 ? shortCount(count) : "");
    write(cell, "txt_name", name);
}

void showItem(const Session& session, Node& cell, int tid, int count) {
    const ItemRow* row = session.tables.item.getVarById(tid);
    showCell(cell, row ? row->quality : 1, getItemIcon(tid, session.tables.item), count,
             row ? row->name : "");
}

void showEquip(const Session& session, Node& row, const Item& piece) {
    const ItemRow& kind = *piece.row;
    showItem(session, row, piece.tid);
    with<Label>(row, "txt_name", [&](Label& name) { name.setTextColor(getColorByType(kind.quality)); });
    write(row, "txt_strong", piece.implv > 0 ? "+" + std::to_string(piece.implv) : "");
    with<Label>(row, "txt_level", [&](Label& label) { setLevel(label, kind.level); });
    const auto main = getEquipAttributeAndImprove(piece, session.tables.improve);
    write(row, "txt_value",
          main ? session.getText(main->label()) + std::to_string(main->total()) : kind.description);

    with<Node>(row, "natures", [&](Node& place) {
        constexpr Color pale{217, 241, 255};
        const auto natures = parseEquipNature(piece.ext, session.tables.wash);
        std::string text;
        for (size_t i = 0; i < std::min<size_t>(natures.size(), 3); ++i)
            text +=
                (i ? "  " : "") + getEquipNatureColor(natures[i].row->quality,
                                                      getEquipNatureInfo(*natures[i].row, natures[i].value));
        place.removeAllChildren();
        place.add(make<RichLabel>(text.empty() ? session.getText("Equip_make_9") : text, 20, pale))
            .setAnchor({});
    });
}

void showCost(const Session& session, Node& cell, int tid, int need) {
    showItem(session, cell, tid);
    with<Label>(cell, "txt_cost", [&](Label& label) {
        label.setText(session.model.bag.getItemCostText(tid, need));
        label.setTextColor(getCostColor(session.model.bag.haveEnoughItem(tid, need)));
    });
}

void showReward(const Session& session, Node& cell, const Reward& reward) {
    const ItemRow* row = session.tables.item.getVarById(reward.id);
    const int quality =
        reward.kind == Reward::pet ? session.tables.petGrow.getIdByGrow(reward.grow).value_or(1)
        : reward.kind == Reward::item || reward.kind == Reward::dress ? (row ? row->quality : 1)
                                                                      : 1;
    showCell(cell, quality, rewardIcon(reward, session), reward.count, rewardText(reward, session));
}

void setDot(Node& button, bool on) {
    Node* dot = button.childByName("dot");
    if (!dot && on) {
        dot = &button.add(make<Image>("ui/kit/dot"), 1);
        dot->name = "dot";
        dot->setEdges({.right = -8, .top = -8});
    }
    if (dot) dot->setVisible(on);
}
