#pragma once

#include <set>

#include "data/person.hpp"
#include "shell/base_layer.hpp"

// The player's friends, and those who want to become some.
class Friend : public BaseLayer {
public:
    explicit Friend(Session& session);

protected:
    void onEnter() override;

private:
    enum Tab { friends = 1, requests };

    void turnTo(int number);

    void showFriends();
    void fillFriend(const Person& person, Node& row);
    // Asks the server when the list has grown old.
    void updateFriends();

    void openRequests();
    void showRequests();
    void fillRequest(const Person& person, Node& row);
    void showButtons(Node& row, bool isOpen);
    void answer(const std::string& playerId, bool agrees);
    // None when the list shows others by now.
    Node* requestOf(const std::string& playerId) const;
    void showMark();

    int tab = friends;
    std::set<std::string> answered;  // since the requests were opened

    const std::vector<Node*> tabs{&widget("tab_friend"), &widget("tab_request")};
    const std::vector<Node*> pages{&widget("ly_friend"), &widget("ly_request")};
    TableView& table = widget<TableView>("tv_friend");
    ListView& list = widget<ListView>("lv_request");
};
