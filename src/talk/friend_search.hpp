#pragma once

#include <array>

#include "data/person.hpp"
#include "engine/ui/text_field.hpp"
#include "net/cmd/friends.hpp"
#include "shell/base_layer.hpp"

// Finds new friends: by their number, among those whom the server recommends, or nearby. A tapped row unfolds
// what can be done.
class FriendSearch : public BaseLayer {
public:
    explicit FriendSearch(Session& session);

private:
    // A tab with its list.
    struct Page {
        Node& view;
        ListView& list;
        Cmd::Number command;
        std::vector<Person> FriendData::*found;
    };

    void onOpened() override;
    void showPage(int number);
    // Asks for others.
    void fetch();
    void fill();
    void findByNumber();
    void add();
    void drop(const Page& page, const std::string& playerId);

    Page& page() { return pages[size_t(tab - 1)]; }
    std::vector<Person>& found(const Page& page) const { return session.model.friends.*page.found; }
    // The one above the open tip.
    const Person& chosen() { return found(page())[size_t(page().list.tipRow())]; }

    int tab = 1;
    const std::vector<Node*> tabs{&widget("tab_search"), &widget("tab_nearby")};
    std::array<Page, 2> pages{{{widget("ly_search"), widget<ListView>("lv_search"), Cmd::FRIEND_GET_LIST,
                                &FriendData::friendRecommendData},
                               {widget("ly_nearby"), widget<ListView>("lv_nearby"), Cmd::FRIEND_GET_NEAR,
                                &FriendData::friendNearbyData}}};
    TextField& number = widget<TextField>("iv_edit");
};
