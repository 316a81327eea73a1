#pragma once

#include "engine/ui/text_field.hpp"
#include "shell/base_dialog.hpp"

// Puts emoticons into a line that is being written. What lies behind stays bright and takes touches.
class DialogEmoticon : public BaseDialog {
public:
    // Without a field it writes into the device's own text box.
    explicit DialogEmoticon(Session& session, TextField* field = nullptr);

    // The text without its last emoticon or character.
    static std::string shorten(const std::string& text);

private:
    void showPage(int page);
    void touch(Node& face, Touch phase, int number);
    void insert(int number);
    std::string text() const;
    void setText(const std::string& text);

    const bool ownField;
    const std::weak_ptr<Node> field;
    PageView& pages = widget<PageView>("pv_body");
    Node& preview = widget("iv_preview");
};
