#include "talk/friend_search.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/string_utils.hpp"
#include "doors/talk.hpp"
#include "shell/anim_utils.hpp"
#include "shell/cells.hpp"
#include "shell/labels.hpp"
#include "shell/rows.hpp"
#include "shell/visit_home.hpp"
#include "talk/lanterns.hpp"

FriendSearch::FriendSearch(Session& session) : BaseLayer(session, "Friend_Search") {
    raiseLanterns(session, widget(*this, "ly_sky"));
    initTab(tabs, tab, [this](int number) {
        if (number != tab) showPage(number);
    });
    Node& tip = widget("iv_tip");
    onClick("btn_into", [this] { visitHome(this->session, {.otherId = chosen().playerId}, *this); });
    onClick("btn_add", [this] { add(); });
    const NodeRef model = tip.shared_from_this();
    tip.removeFromParent();
    for (const Page& page : pages) {
        page.list.setTipTemplate(model);
        onRowTap(page.list, [&list = page.list](int) { openRowTip(list); });
    }
    widget<Label>("tx_id").setText(std::to_string(session.model.playerData.id));
    onClick("btn_search", [this] { findByNumber(); });
    number.onEvent([this](TextField::Event event) {
        if (event == TextField::Event::entered) findByNumber();
    });
    for (const auto button : {"btn_other", "btn_refresh"}) onClick(button, [this] { fetch(); });
    on(Hub::removeRecommendItem, [this](const std::string& playerId) { drop(pages[0], playerId); });
}

void FriendSearch::onOpened() { showPage(tab); }

void FriendSearch::showPage(int number) {
    tab = number;
    for (Page& one : pages) {
        one.list.closeTip(false);
        one.view.setVisible(&one == &page());
    }
    if (found(page()).empty())
        fetch();
    else
        fill();
}

void FriendSearch::fetch() {
    page().list.closeTip(false);
    sendMessage(page().command, {.succ = [this](const Reply&) { fill(); }});
}

void FriendSearch::fill() {
    const std::vector<Person>& persons = found(page());
    std::vector<std::string> ids;
    for (const Person& person : persons) ids.push_back(person.playerId);
    ListView& list = page().list;
    list.setRecords(std::move(ids));
    for (size_t i = 0; i < persons.size(); ++i) {
        Node& row = *list.row(int(i));
        showPerson(session, row, persons[i]);
        setNameBySex(widget<Label>(row, "txt_name"), persons[i].name, persons[i].sex);
        widget(row, "chosen").setVisible(false);
    }
    widget(page().view, "tx_none").setVisible(persons.empty());
    list.scrollToStart();
    AnimUtils::runListViewAction(list, list.count());
}

void FriendSearch::findByNumber() {
    const std::string& text = number.text();
    if (text.empty()) return session.tips.show(session.getText("Input_1"));
    if (StringUtils::number(text) == session.model.playerData.id)
        return session.tips.show(session.getText("Friend_4"));
    session.net.sendMessage(Cmd::FRIEND_FIND_MORE, {{"id", text}});
}

void FriendSearch::add() {
    const std::string playerId = chosen().playerId;
    const Page& from = page();
    sendMessage(Cmd::FRIEND_ADD, {{"otherId", playerId}, {"isOk", 1}, {"friendType", 6}},
                {.succ = [this, &from, playerId](const Reply&) {
                    session.tips.show(session.getText("Friend_1"));
                    drop(from, playerId);
                }});
}

void FriendSearch::drop(const Page& from, const std::string& playerId) {
    std::vector<Person>& persons = found(from);
    const auto gone = std::find_if(persons.begin(), persons.end(),
                                   [&](const Person& person) { return person.playerId == playerId; });
    if (gone == persons.end()) return;
    from.list.remove(int(gone - persons.begin()));
    persons.erase(gone);
}
