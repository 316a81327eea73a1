#pragma once

#include <functional>
#include <vector>

#include "engine/ui/list_view.hpp"
#include "shell/session.hpp"

// Friends to choose from, four side by side, in a list of the fragment "friend_row".
//
//     FriendGrid friends{session, widget<ListView>("listView"), FriendGrid::Choice::one};
class FriendGrid {
public:
    enum class Choice { one, many };

    FriendGrid(Session& session, ListView& list, Choice choice, std::function<void()> changed = {});

    void show(std::vector<Person> persons);
    // The height in which so many have room; at least that of one row.
    float lengthFor(size_t persons) const;
    bool empty() const { return friends.empty(); }
    // Their ids, in the order in which they were chosen.
    const std::vector<std::string>& chosen() const { return ids; }
    // The chosen ones fly off, and the others close ranks.
    void dropChosen();

private:
    void fillList(bool fades);
    void fill(int rowIndex, Node& row);
    void tap(Node& cell, const std::string& playerId);
    static void mark(Node& cell, bool chosen);

    Session& session;
    ListView& list;
    const Choice choice;
    const std::function<void()> changed;
    std::vector<Person> friends;
    std::vector<std::string> ids;
};
