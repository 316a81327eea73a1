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
    void choose(size_t card);

    std::vector<Person> partners() const;  // whom the face shows

    const std::vector<Node*> cards = widgets("touxiangBg_", 3);
    std::vector<Person> fated;
    std::vector<Person> shown;  // on the cards
    Face face = fate;
    int page = 0;
};

// The last partner leads what fate proposes, once, if there is one.
std::vector<Person> withLastPartner(std::vector<Person> fated, const std::optional<Person>& last);
