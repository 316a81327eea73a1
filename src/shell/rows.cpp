#include "shell/rows.hpp"

#include "engine/scene/load_utils.hpp"
#include "shell/anim_utils.hpp"
#include "shell/press.hpp"

void fillRows(ListView& list, int count, std::function<void(int, Node&)> fill, int fades) {
    list.clear();
    LoadUtils::loadBy1FPS(count, list, [&list, fill = std::move(fill), fades](int index) {
        Node& row = list.append();
        row.setVisible(true);
        fill(index, row);
        AnimUtils::runListItemFadeInAnim(row, index, fades);
    });
}

void onRowTap(ListView& list, std::function<void(int)> action) {
    if (!list.rowModel()) return;
    list.rowModel()->onTouch([&list, action = std::move(action)](Node& row, Touch phase) {
        const bool held = row.isHighlighted();
        row.setScale(held ? rowPress : 1);
        if (Node* light = row.find("lightImg")) light->setVisible(held);
        if (phase == Touch::ended) action(list.indexOf(row));
    });
}
