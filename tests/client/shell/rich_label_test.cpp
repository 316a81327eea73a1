#include "shell/rich_label.hpp"

#include <gmock/gmock.h>

#include <fstream>

#include "support/test_engine.hpp"

using testing::ElementsAreArray;

static constexpr Color red{255, 0, 0}, green{0, 255, 0}, magenta{255, 0, 255};

static RichPart words(const std::string& text, Color color = black) { return {RichPart::text, text, color}; }
static RichPart face(const std::string& number) {
    return {RichPart::emoticon, "ui/ui_res/emoticon/a" + number + ".png", white};
}

TEST(RichText, ReadsItsMarksAndLeavesTheRest) {
    TestEngine test;
    std::filesystem::create_directories(test.folder.path / "program/res/pic");
    std::ofstream(test.folder.path / "program/res/pic/gift_1.png") << "a picture";
    const RichPart gift{RichPart::image, "pic/gift_1.png", white};

    const struct {
        const char* text;
        std::vector<RichPart> parts;
    } cases[] = {
        {"#cFFFFFF今日召唤#cFF00FF紫宠#cFFFFFF概率：#c00fF000%",
         {words("今日召唤", white), words("紫宠", magenta), words("概率：", white), words("0%", green)}},
        {"#CFF0000a/001b", {words("a", red), face("001"), words("b", red)}},
        {"#cFF000 #cFF00001", {words("#cFF000 "), words("1", red)}},
        {"#igift_1##Igift_1#", {gift, gift}},
        {"a#inowhere#b", {words("ab")}},
        {"#i#gift #i../a# #ia/b# #igift_1", {words("#i#gift #i../a# #ia/b# #igift_1")}},
        // A colour begins where the picture's name would end.
        {"#igift_1#cFF0000#", {words("#igift_1"), words("#", red)}},
        {"/000/093/092/0015 1/100 /12", {words("/000/093"), face("092"), face("001"), words("5 1/100 /12")}},
    };
    for (const auto& [text, parts] : cases)
        EXPECT_THAT(parseRichText(text, black), ElementsAreArray(parts)) << text;
}

TEST(RichText, ShowsMarksInNamesAsTheyAre) {
    TestEngine test;
    const std::string name = "#cFF0000a/001#igift#\x01";
    EXPECT_THAT(parseRichText(plainText(name) + "#cFF0000b", black),
                ElementsAreArray({words("#cFF0000a/001#igift#"), words("b", red)}));
}

TEST(RichLabel, KeepsItsContentForAnEmptyText) {
    TestEngine test;
    RichLabel label("/001 abc");
    const int count = label.count();
    const Size size = label.size();
    label.setString("");
    EXPECT_EQ(label.count(), count);
    EXPECT_EQ(label.size(), size);
    label.setString(" ");
    EXPECT_EQ(label.count(), 1);
    EXPECT_LT(label.size().width, size.width);
}
