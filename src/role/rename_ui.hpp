#pragma once

#include "engine/ui/text_field.hpp"
#include "shell/base_scroll.hpp"

// A new name for the player, for a card from his bag.
class RenameUI : public BaseScroll {
public:
    explicit RenameUI(Session& session);

    void setParams(int card) { item = card; }

protected:
    void onOpened() override;

private:
    bool isReadable(const std::string& name) const;
    void onNameEvent(TextField::Event event);
    void onOkClicked();
    void celebrate();

    int item = 0;
    TextField& editBox = widget<TextField>("img_bg_name");
    Node& brush = widget("brush");
};
