#include "dialog/friend_grid.hpp"

#include <algorithm>

#include "core/utf8.hpp"
#include "shell/anim_utils.hpp"
#include "shell/labels.hpp"
#include "shell/press.hpp"
#include "shell/rows.hpp"

using namespace actions;

static constexpr int perRow = 4;

FriendGrid::FriendGrid(Session& session, ListView& list, Choice choice, std::function<void()> changed)
    : session(session), list(list), choice(choice), changed(changed ? std::move(changed) : [] {}) {}

static int rowsFor(size_t persons) { return (int(persons) + perRow - 1) / perRow; }

float FriendGrid::lengthFor(size_t persons) const {
    return float(std::max(1, rowsFor(persons))) * list.rowModel()->size().height;
}

void FriendGrid::show(std::vector<Person> persons) {
    friends = std::move(persons);
    ids.clear();
    changed();
    fillList(true);
}

void FriendGrid::fillList(bool fades) {
    fillRows(
        list, rowsFor(friends.size()), [this](int index, Node& row) { fill(index, row); }, fades);
}

static bool contains(const std::vector<std::string>& ids, const std::string& id) {
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}

void FriendGrid::dropChosen() {
    std::erase_if(friends, [this](const Person& person) { return contains(ids, person.playerId); });
    ids.clear();
    changed();
    constexpr float time = 0.25f;
    for (int i = 0; i < list.count(); ++i)
        for (const NodeRef& cell : list.row(i)->children())
            if (cell->find("iv_gou")->isVisible()) {
                cell->setTakesTouches(false);
                cell->run(parallel(moveBy(time, {0, 60}).ease(Ease::in2), fadeOut(time)));
            }
    list.after(time, [this] { fillList(false); });
}

// Names are cut to the width of a cell.
static std::string shortName(const std::string& name) {
    constexpr int most = 4;
    return UTF8::len(name) > most ? UTF8::sub(name, 1, most) + ".." : name;
}

void FriendGrid::fill(int rowIndex, Node& row) {
    for (int i = 0; i < perRow; ++i) {
        Node& cell = *row.find("friend" + std::to_string(i + 1));
        const size_t index = size_t(rowIndex) * perRow + i;
        cell.setVisible(index < friends.size());
        if (index >= friends.size()) continue;
        const Person& person = friends[index];
        session.avatars.setAvatar(*cell.find<Image>("img_avatar"), person.playerId, person.img, person.sex);
        setSex(*cell.find<Image>("img_sex"), person.sex);
        setLevel(*cell.find<Label>("txt_level"), person.level);
        cell.find<Label>("txt_name")->setText(shortName(person.name));
        mark(cell, contains(ids, person.playerId));
        onPress(cell, rowPress, [this, &cell, id = person.playerId] { tap(cell, id); });
    }
}

void FriendGrid::mark(Node& cell, bool chosen) {
    cell.find("iv_frame")->setVisible(chosen);
    cell.find("iv_gou")->setVisible(chosen);
}

void FriendGrid::tap(Node& cell, const std::string& playerId) {
    if (engine().input.repeats()) return;
    const bool chosen = !contains(ids, playerId);
    if (choice == Choice::one) {
        if (!chosen) return;
        ids.clear();
        for (int i = 0; i < list.count(); ++i)
            for (const NodeRef& other : list.row(i)->children()) mark(*other, false);
    }
    if (chosen)
        ids.push_back(playerId);
    else
        std::erase(ids, playerId);
    mark(cell, chosen);
    if (chosen) AnimUtils::hop(*cell.find("iv_gou"));
    changed();
}
