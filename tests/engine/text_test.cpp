#include <gtest/gtest.h>

#include <fstream>

#include "engine/ui/image.hpp"
#include "engine/ui/rich_text.hpp"
#include "support/test_engine.hpp"

namespace {

TEST(Label, IsMeasuredBeforeAnybodySeesIt) {
    TestEngine test;
    Label label("青云门", 20);
    EXPECT_NEAR(label.size().width, 60, 0.5);
    EXPECT_EQ(label.lines(), 1);
    const float line = label.size().height;

    label.setWrapWidth(24);  // one character a line
    EXPECT_EQ(label.lines(), 3);
    EXPECT_NEAR(label.size().height, 3 * line, 0.01);
    label.setWrapWidth(0);
    label.setText("一\n二");
    EXPECT_EQ(label.lines(), 2);
    label.setBox({200, 100}, 0.5f);
    EXPECT_EQ(label.size(), (Size{200, 100}));
    label.setAlign(Align::center);
    label.setFontSize(0);  // as a broken layout may ask
    EXPECT_EQ(label.lines(), 2);
}

TEST(Label, BreaksWhereReadersExpectIt) {
    TestEngine test;
    const struct {
        const char* text;
        float width;
        std::vector<int> lines;  // characters on each
        Align align = Align::left;
    } cases[] = {
        {"一二三四五六", 65, {3, 3}},
        {"一二三。四五", 65, {2, 3, 1}},        // no full stop at the front
        {"使用Sword杀敌", 90, {2, 6, 1}},       // a word stays whole
        {"Pneumonoultramicroscopic", 100, {}},  // unless nothing else helps
        {"一二三四五六七", 125, {4, 3}, Align::center},
        {"一二三四五，六七", 125, {6, 2}, Align::center},
    };
    for (const auto& [text, width, lines, align] : cases) {
        TextStyle style;
        style.align = align;
        style.wrapWidth = width;
        const TextLayout layout = layoutText(test.engine.fonts, text, style);
        EXPECT_LE(layout.size.width, width + 21) << text;
        if (lines.empty()) {
            EXPECT_GE(layout.lines, 2) << text;
            continue;
        }
        std::vector<int> found;
        float y = -1;
        for (const auto& letter : layout.letters) {
            if (letter.pen.y != y) found.push_back(0);
            y = letter.pen.y;
            ++found.back();
        }
        EXPECT_EQ(found, lines) << text;
    }
}

TEST(Fonts, KnowWhatTheyCanShow) {
    TestEngine test;
    EXPECT_TRUE(test.engine.fonts.hasAll("", "云中鹤 Aa1"));
    EXPECT_FALSE(test.engine.fonts.hasAll("", "云\xF0\x9F\x98\x80"));
    Label label("12");
    label.setFont("fonts/missing.ttf");
    EXPECT_GT(label.size().width, 10);
}

TEST(Fonts, NumbersMayComeFromAPicture) {
    TestEngine test(PROJECT_FOLDER);
    for (const auto& entry : std::filesystem::directory_iterator(PROJECT_FOLDER "/res/fonts")) {
        if (entry.path().extension() != ".fnt") continue;
        Label label("17");
        label.setFont("fonts/" + entry.path().filename().string());
        EXPECT_TRUE(test.engine.fonts.get(label.style().font).isColored()) << entry.path();
        EXPECT_GT(label.size().width, 10) << entry.path();
    }
}

TEST(RichText, BreaksLinesLikeAnyText) {
    TestEngine test;
    RichText line(105);
    TextStyle style;
    line.addText("小桃红：", style, white);
    line.addText("我，\n\n真的", style, white);  // the comma takes its character along
    std::vector<std::string> pieces;
    for (const NodeRef& node : line.children()) pieces.push_back(static_cast<Label&>(*node).text());
    EXPECT_EQ(pieces, (std::vector<std::string>{"小桃红：", "我，", "", "真的"}));
    EXPECT_NEAR(line.size().height, 4 * line.children()[0]->size().height, 0.01);
}

TEST(RichText, EndsInDotsWhereMoreLinesWouldFollow) {
    TestEngine test;
    const struct {
        const char* text;
        std::vector<std::string> shown;
    } cases[] = {{"一二三四五六七八九十", {"一二三四五", "六七八九十"}},
                 {"一二三四五六七八九十百", {"一二三四五", "六七八九…"}},
                 {"一\n二\n三", {"一", "二…"}}};
    for (const auto& [text, shown] : cases) {
        RichText lines(105);
        lines.setMaxLines(2);
        lines.addText(text, {}, white);
        std::vector<std::string> pieces;
        for (const NodeRef& node : lines.children()) pieces.push_back(static_cast<Label&>(*node).text());
        EXPECT_EQ(pieces, shown);
    }
}

TEST(RichText, WrapsTextsPicturesAndNodesInReadingOrder) {
    TestEngine test;
    RichText line(100);
    TextStyle style;
    line.addText("青云", style, white);
    const auto badge = make<Layout>(Size{50, 40});
    line.addNode(badge);
    EXPECT_NEAR(line.size().height, 40, 0.01);
    EXPECT_NEAR(badge->position().x, 40, 0.5);
    line.addText("大师兄来了", style, white);  // half a character is left on the first line
    const float two = line.size().height;
    EXPECT_GT(two, 60);
    const NodeRef copy = line.clone();
    static_cast<RichText&>(*copy).addText("\n", style, white);
    EXPECT_EQ(badge->parent(), &line);  // the copy has its own
    line.removeElement(1);
    EXPECT_LT(line.size().height, two);
    EXPECT_EQ(line.count(), 2);
}

}  // namespace
