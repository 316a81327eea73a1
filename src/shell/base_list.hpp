#pragma once

#include "shell/base_ui.hpp"
#include "shell/rows.hpp"
#include "shell/scroll_bar.hpp"

// A screen that is one list, "ListView". Its first row in the layout is the model of all.
class BaseList : public BaseUI {
protected:
    BaseList(Session& session, const std::string& layout) : BaseUI(session, layout) {
        onRowTap(listView, [this](int index) { onItemClicked(index); });
        followWithBar(listView);
    }

    virtual void refreshItem(int index, Node& row) = 0;
    virtual void onItemClicked(int) {}

    void initListView(int dataNum) {
        fillRows(listView, dataNum, [this](int index, Node& row) { refreshItem(index, row); });
    }
    // Fills the rows that are there again.
    void updateListItem() {
        for (int i = 0; i < listView.count(); ++i) refreshItem(i, *listView.row(i));
    }

    ListView& listView = widget<ListView>("ListView");
};
