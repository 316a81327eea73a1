#pragma once

#include "core/time_utils.hpp"
#include "shell/base_ui.hpp"

// A screen of messages, newest first, that may be very many: only the cells in view exist. They slide in one
// after the other, and out when the screen is left.
//
// Its layout holds the table "tableView", the model of a cell "li_item", and as it likes a hint for the empty
// list "iv_tip", the number of messages "tx_num", a mark of new ones "iv_ball" and a way back "btn_back".
class BaseMsg : public BaseUI {
public:
protected:
    BaseMsg(Session& session, const std::string& layout);

    virtual int count() const = 0;
    virtual Seconds timeOf(int index) const = 0;
    virtual void setTableCell(int index, Node& content) = 0;
    // Asks for news. Comes each time the cells have slid in.
    virtual void updateData() = 0;

    // The messages have changed: shows the newest.
    void reload();
    // The same, but stays where it is.
    void refresh();
    void updateCallback(bool haveNew);

    void onEnter() override;
    void runOutAnim(const std::function<void()>& ended) override;  // the cells slide out

    TableView& tableView = widget<TableView>("tableView");

private:
    void fillCell(int index, Node& content);
    void updateCount();
};
