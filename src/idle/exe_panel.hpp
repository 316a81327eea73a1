#pragma once

#include <optional>

#include "data/person.hpp"
#include "shell/base_dialog.hpp"

// Who could practise with the player: on one face of the card whom fate proposes, on the other his friends.
class ExePanel : public BaseDialog {
public:
    explicit ExePanel(Session& session);

    // True: as it was left.
    void setParams(bool keep);

private:
    enum Face { fate, friends };

    void askFate();
    void turnOver();
    void turnPage(int by);
    void show(Face next);
    void showCards();
    void choose(int card);

    // Whom the face shows, and whose place among them a card has.
    std::vector<Person> partners() const;
    size_t placeOf(int card) const {
        const int before = face == friends ? page * int(cards.size()) : 0;
        return size_t(before) + size_t(card);
    }

    const std::vector<Node*> cards = widgets("touxiangBg_", 3);
    std::vector<Person> fated;
    Face face = fate;
    int page = 0;
};

// The last partner leads what fate proposes, once, if there is one.
std::vector<Person> withLastPartner(std::vector<Person> fated, const std::optional<Person>& last);
