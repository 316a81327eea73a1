#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/node.hpp"

// What an alert offers. The captions are pictures of words, those below or others.
struct AlertOptions {
    Size size = {};  // of the frame, where it is not the usual one
    std::string yesLabel = {};
    std::string noLabel = {};
    std::function<void()> yesCallBack = {};
    std::function<void()> noCallBack = {};
    bool removeNoBtn = false;
    bool needBigBtn = false;  // the two buttons stand closer
    bool needCloseBtn = false;
};

// A notice or a question that stops everything else. There is one at a time: the next takes its
// place. The buttons only run their callbacks, and these close it.
class Alert {
public:
    static constexpr char yesStr[] = "ui/ui_res/jiazai_gengxin_zi4_img";
    static constexpr char cancelStr[] = "ui/ui_res/jiazai_gengxin_zi3_img";
    static constexpr char updateStr[] = "ui/ui_res/jiazai_gengxin_zi1_img";
    static constexpr char reloginStr[] = "ui/ui_res/gongyong_fanhuidenglu_zi_img";

    Alert() = default;
    Alert(const Alert&) = delete;
    Alert& operator=(const Alert&) = delete;
    ~Alert() { close(); }

    // A finished text. Over the running scene, or inside the given node.
    void show(const std::string& text, const AlertOptions& options = {}, Node* parent = nullptr);
    // A question, which either answer closes.
    void ask(const std::string& text, const std::function<void()>& yes, bool needBigBtn = false);
    void close();

private:
    std::weak_ptr<Node> layout;
};
