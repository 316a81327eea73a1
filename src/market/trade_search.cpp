#include "market/trade_search.hpp"

#include <nlohmann/json.hpp>

#include "config/config_item.hpp"
#include "core/record_json.hpp"
#include "data/trade_rules.hpp"
#include "shell/anim_utils.hpp"
#include "shell/cells.hpp"
#include "shell/labels.hpp"
#include "shell/press.hpp"
#include "shell/scroll_bar.hpp"

using namespace TradeRules;

constexpr int violet = 4, orange = 5;

// ---- What was looked for last

void SearchData::save(const Session& session) const {
    const ItemRow* kind = type == equipment ? session.tables.item.getVarById(goods) : nullptr;
    session.model.files.saveData(
        PlayerFiles::tradeSearch,
        {{"mtype", mtype}, {"type", type}, {"data", kind ? writeRecord(*kind) : Json(goods)}});
}

std::optional<SearchData> SearchData::read(const Session& session) {
    const Json stored = session.model.files.readData(PlayerFiles::tradeSearch);
    SearchData data{readInt(stored, "mtype"), readInt(stored, "type"), readInt(stored, "data")};
    if (data.type == equipment) data.goods = readInt(member(stored, "data"), "id");
    const bool isKnown = data.type == equipment
                             ? session.tables.item.getVarById(data.goods) != nullptr
                             : data.type == pet && (data.goods == violet || data.goods == orange);
    return isKnown ? std::optional(data) : std::nullopt;
}

// ---- The window

TradeSearch::TradeSearch(Session& session, std::function<void(const SearchData&)> chosen)
    : BaseDialog(session, "TradeSearch", {.closesOutside = false}), chosen(std::move(chosen)) {
    for (const int kind : {equipment, pet})
        widget(kind == pet ? "pick_pet" : "pick_equip").onClick([this, kind] { chooseType(kind); });
    for (int i = 0; i < int(places.size()); ++i)
        widget("pick_" + std::to_string(i + 1)).onClick([this, i] { choosePlace(i + 1); });
    for (const int grade : {violet, orange})
        onPress(*tiles[size_t(grade - violet)], rowPress, [this, grade] { chooseGrade(grade); });
    followWithBar(widget<ScrollView>("grid"));
    onClick("moneyBtn", [this] { search(silver); });
    onClick("goldBtn", [this] { search(ingots); });
    onClick("petGoldBtn", [this] { search(ingots); });
    onClick("btn_close", [this] { close(); });

    const std::optional<SearchData> last = SearchData::read(session);
    chooseType(last ? last->type : pet);
    if (!last) {
        goods = violet;
    } else if (last->type == pet) {
        chooseGrade(last->goods);
    } else {
        choosePlace(session.tables.item.getVarById(last->goods)->pos);
        chooseEquip(last->goods);
    }
}

void TradeSearch::chooseType(int kind) {
    if (kind == type) return;
    type = kind;
    chooseTab(types, type);
    widget("pets").setVisible(type == pet);
    widget("equips").setVisible(type == equipment);
    if (type == equipment)
        choosePlace(1);
    else
        chooseGrade(0);
}

void TradeSearch::chooseGrade(int grade) {
    goods = grade;
    for (const int one : {violet, orange})
        widget(*tiles[size_t(one - violet)], "lightImg").setVisible(one == grade);
}

void TradeSearch::choosePlace(int place) {
    chooseTab(places, place);
    equips = session.tables.item.getSaleEquipsByPos(place);
    showEquips();
    chooseEquip(0);
}

void TradeSearch::showEquips() {
    constexpr size_t columns = 4;
    constexpr float height = 106;
    auto& view = widget<ScrollView>("grid");
    const size_t rows = std::max<size_t>((equips.size() + columns - 1) / columns, 2);
    const float width = view.size().width / columns;
    view.setContentSize({view.size().width, std::max(height * float(rows), view.size().height)});
    while (cells.size() < equips.size()) cells.push_back(&view.content().add(cells.front()->clone()));
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i]->setVisible(i < equips.size());
        if (i >= equips.size()) continue;
        const size_t column = i % columns, row = i / columns;
        cells[i]->setPosition(width * (float(column) + 0.5f),
                              view.content().size().height - height * (float(row) + 0.5f));
        showItem(session, *cells[i], equips[i]->id);
        setLevel(widget<Label>(*cells[i], "txt_level"), equips[i]->level);
        onPress(*cells[i], rowPress, [this, kind = equips[i]->id] { chooseEquip(kind); });
    }
    view.scrollToStart(0.1f);
}

void TradeSearch::chooseEquip(int kind) {
    goods = kind;
    for (size_t i = 0; i < cells.size(); ++i)
        widget(*cells[i], "chosen").setVisible(i < equips.size() && equips[i]->id == kind);
}

void TradeSearch::search(int currency) {
    if (!goods)
        return session.tips.show(session.getText(type == pet ? "trade_choose_grade" : "trade_choose_goods"));
    chosen({currency, type, goods});
    close();
}
