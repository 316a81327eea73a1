#pragma once

#include "engine/ui/typewriter.hpp"
#include "shell/base_ui.hpp"

// The old man who leads new players speaks. When all is written, a tap anywhere goes on.
class GuideSpeech : public BaseUI {
protected:
    GuideSpeech(Session& session, const std::string& layout);
    void type(const std::string& label, std::string_view text, std::function<void()> written);
    void allowTap();

private:
    Typewriter typewriter;
    Node& hint = widget("Image_6");
    bool canClick = false;
};

class GuideDialog : public GuideSpeech {
public:
    GuideDialog(Session& session, std::string_view text);
};

// His farewell, with a present.
class GuideLastDialog : public GuideSpeech {
public:
    explicit GuideLastDialog(Session& session);

private:
    void dropGift();
};
