#pragma once

#include "core/random.hpp"
#include "engine/ui/text_field.hpp"
#include "shell/base_ui.hpp"

// A new player chooses a sex and a name. The answer to the command goes the way of a sign-in.
class CreateScene : public BaseUI {
public:
    static constexpr int z = 10;

    explicit CreateScene(Session& session);

private:
    // One of the two figures, with the box that chooses it and the name drawn for it.
    struct Choice {
        int sex;
        CheckBox& box;
        std::shared_ptr<Armature> figure;
        std::string name;
    };

    Choice makeChoice(int sex);
    void initNameBox();
    void select(int sex);
    Choice& chosen() { return choices[female.box.isSelected() ? 1 : 0]; }
    bool isReadable(const std::string& name) const;
    void onNameEvent(TextField::Event event);
    void drawName();
    // A drawn name that somebody has is replaced by another one, so many times.
    void create(int redraws = 5);

    Random random;
    Choice choices[2];
    Choice& female = choices[1];
    TextField& nameBox = widget<TextField>("nameBox");
    bool needChange = true;  // the other sex comes with its own name
};
