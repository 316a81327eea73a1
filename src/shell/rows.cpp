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
    list.rowModel()->setPressScale(rowPress);
    list.rowModel()->onTouch([&list, action = std::move(action)](Node& row, Touch phase) {
        if (Node* light = row.find("lightImg")) light->setVisible(row.isHighlighted());
        if (phase == Touch::ended) action(list.indexOf(row));
    });
}
