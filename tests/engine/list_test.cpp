// Everything that scrolls.
#include <gtest/gtest.h>

#include "engine/ui/bar.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/list_view.hpp"
#include "support/test_engine.hpp"

namespace {

TEST(ScrollView, OneRuleForOffsetsHoldsAlsoForShortContent) {
    TestEngine test;
    const auto view = make<ScrollView>(Size{100, 300});  // off stage: it works there too
    int told = 0;
    view->onScroll([&] { ++told; });
    view->setContentSize({100, 1000});
    view->scrollToStart();
    EXPECT_EQ(view->offset(), -700);
    view->setOffset(50);  // not held within the ends
    EXPECT_EQ(view->offset(), 50);
    EXPECT_EQ(told, 2);
    view->scrollToPercent(50);
    EXPECT_EQ(view->offset(), -350);
    view->setContentSize({100, 200});
    EXPECT_EQ(view->offset(), 100);

    test.scene().add(view);
    view->setContentSize({100, 1000});
    view->scrollToStart();
    view->setOffset(view->startOffset() - 100);
    view->scrollTo(view->startOffset(), 0.5f);  // glides back to where it may rest
    test.seconds(0.25);
    EXPECT_GT(view->offset(), -800);
    test.seconds(0.25);
    EXPECT_EQ(view->offset(), -700);
    test.drag({50, 250}, {50, 50});  // past its start it stretches and springs back
    EXPECT_LT(view->offset(), -750);
    test.seconds(1);
    EXPECT_EQ(view->offset(), -700);
}

class List : public testing::Test {
protected:
    List() {
        const auto row = make<Layout>(Size{200, 50});
        const auto buy = make<Button>();
        buy->name = "buy";
        buy->setSize({50, 50});
        buy->setPosition(150, 25);
        row->add(buy);
        list.setTemplate(row);
        const auto tip = make<Layout>(Size{200, 30});
        tip->add(make<Button>()).setSize({30, 30});
        list.setTipTemplate(tip);
        for (int i = 0; i < 5; ++i) list.append();
    }
    float top(int row) const { return list.row(row)->position().y + 50; }

    TestEngine test;
    ListView& list = test.scene().add(make<ListView>(Size{200, 300}, 10.f));
};

TEST_F(List, AMouseWheelTurnsItOverAnyRow) {
    for (int i = 0; i < 10; ++i) list.append();
    const float start = list.offset();
    const Vec2 button = TestEngine::middle(*list.row(0)->find("buy"));
    test.engine.input.wheel(1, button);
    test.seconds(0.2);
    EXPECT_EQ(list.offset(), start);
    test.engine.input.wheel(-1, button);
    test.engine.input.wheel(-1, button);
    test.seconds(0.2);
    EXPECT_GT(list.offset(), start + 100);
    test.engine.input.wheel(-50, button);
    test.engine.input.wheel(1, {600, 900});  // nothing is there
    test.seconds(0.2);
    EXPECT_EQ(list.offset(), list.endOffset());
}

TEST_F(List, RowsComeGoAndGrow) {
    EXPECT_EQ(list.content().size().height, 290);
    EXPECT_EQ(top(0) - top(4), 240);
    list.row(1)->setSize({200, 90});
    EXPECT_EQ(top(0) - top(4), 280);
    Node* const last = list.row(4);
    list.remove(1);
    EXPECT_EQ(list.count(), 4);
    EXPECT_EQ(list.indexOf(*last), 3);
    EXPECT_EQ(top(0) - top(3), 180);
    // One that slides in goes on sliding when the others move up.
    list.row(2)->setPosition(-300, list.row(2)->position().y);
    list.remove(0);
    EXPECT_EQ(list.row(1)->position().x, -300);
    list.clear();
    EXPECT_EQ(list.count(), 0);
}

TEST_F(List, RemovingRowsLeavesNoHoleAtTheEnd) {
    for (int i = 0; i < 10; ++i) list.append();
    list.scrollToEnd();
    for (int i = 0; i < 5; ++i) list.removeLast();
    EXPECT_EQ(list.offset(), 0);
}

TEST_F(List, ATipOpensBelowTheTouchedRow) {
    test.tap(*list.row(1)->find("buy"));
    EXPECT_EQ(list.touchedRow(), 1);
    Node* const tip = list.openTip();
    ASSERT_TRUE(tip);
    const float before = top(1) - top(2);
    test.seconds(0.2);
    EXPECT_EQ(before, 60);
    EXPECT_EQ(top(1) - top(2), 100);
    EXPECT_EQ(list.count(), 5);
    int taps = 0;
    Node& button = *tip->children().front();
    button.onClick([&] { ++taps; });
    test.tap(button);
    EXPECT_EQ(taps, 1);

    test.tap(*list.row(3));
    Node* const other = list.openTip();
    ASSERT_TRUE(other);
    EXPECT_EQ(list.content().children().size(), 6u);  // the first one is gone, its room closes
    EXPECT_EQ(top(1) - top(2), 100);
    EXPECT_EQ(list.openTip(), nullptr);  // a second tap at once does nothing
    taps = 0;
    other->children().front()->onClick([&] { ++taps; });
    test.tap(*other->children().front());
    EXPECT_EQ(taps, 0);  // nor does one on what still moves
    test.seconds(0.2);
    EXPECT_EQ(top(1) - top(2), 60);
    EXPECT_EQ(list.tip(), other);
    test.tap(*list.row(3));
    EXPECT_EQ(list.openTip(), nullptr);  // again on the same row: it closes
    test.seconds(0.3);
    EXPECT_EQ(list.tip(), nullptr);
    EXPECT_EQ(top(3) - top(4), 60);
    list.closeTip();
}

TEST_F(List, ATipStaysWithItsRecordWhileOthersComeAndGo) {
    list.setRecords({"sword", "pill", "pearl", "robe"});
    EXPECT_EQ(list.count(), 4);
    test.tap(*list.row(1));
    Node* const tip = list.openTip();
    test.seconds(0.2);
    const std::pair<std::vector<std::string>, int> fillings[] = {
        {{"map", "sword", "pill"}, 2}, {{"pill"}, 0}, {{"sword", "map", "pearl", "pill", "robe"}, 3}};
    for (const auto& [records, row] : fillings) {
        list.setRecords(records);
        EXPECT_EQ(list.tipRow(), row);
        EXPECT_EQ(list.tip(), tip);
        EXPECT_EQ(tip->position().y + 40, list.row(row)->position().y);
    }
    list.remove(0);
    EXPECT_EQ(list.tipRow(), 2);
    list.setRecords({"sword"});
    EXPECT_EQ(list.tip(), nullptr);
    EXPECT_EQ(list.tipRow(), -1);
    EXPECT_EQ(list.content().size().height, 50);
}

TEST_F(List, ATipBelowTheLastRowInViewComesIntoView) {
    for (int i = 0; i < 10; ++i) list.append();
    list.scrollToStart();
    test.tap({100, 20});
    Node* const tip = list.openTip();
    ASSERT_TRUE(tip);
    test.seconds(0.2);
    EXPECT_GE(tip->toWorld({0, 0}).y, -0.01f);
}

class Table : public testing::Test {
protected:
    Table() {
        table.setSource({[this] { return rows; }, [this](int index) { return index == 0 ? first : 50; },
                         [this](int index, NodeRef used) {
                             if (!used) {
                                 used = make<Layout>(Size{200, 50});
                                 ++made;
                             }
                             used->tag = index;
                             return used;
                         }});
        table.reload();
    }
    int firstShown() const {
        for (int i = 0; i < rows; ++i)
            if (table.cellAt(i)) return i;
        return -1;
    }

    int rows = 100, made = 0;
    float first = 50;
    TestEngine test;
    TableView& table = test.scene().add(make<TableView>(Size{200, 300}));
};

TEST_F(Table, KeepsOnlyTheCellsInView) {
    EXPECT_EQ(made, 6);
    EXPECT_EQ(firstShown(), 0);
    for (float offset = table.offset(); offset <= 0; offset += 35) table.setOffset(offset);
    EXPECT_LE(made, 8);
    EXPECT_GE(firstShown(), 93);
    ASSERT_TRUE(table.cellAt(98));
    EXPECT_EQ(table.cellAt(98)->tag, 98);
    EXPECT_EQ(table.cellAt(0), nullptr);

    table.setOffset(table.startOffset() + 1000);
    const float place = table.offset();
    table.reload();
    EXPECT_EQ(firstShown(), 0);
    table.setOffset(place);
    EXPECT_EQ(firstShown(), 20);
    rows = 3;
    table.reload();
    EXPECT_EQ(table.content().children().size(), 3u);
    EXPECT_EQ(table.offset(), 150);  // a short list stands at the top
}

TEST_F(Table, StaysWhereItIsWhenTheNextPageComes) {
    rows = 21;  // the last one asks for more
    table.reload();
    table.scrollToEnd();
    const float place = table.cellAt(19)->toWorld({0, 0}).y;
    rows = 41;
    table.refresh();
    EXPECT_EQ(table.cellAt(19)->toWorld({0, 0}).y, place);
    table.scrollToEnd(1);
    test.seconds(0.5);
    for (const int left : {8, 2, 0, 8}) {  // and is never left without a row that could be there
        rows = left;
        table.refresh();
        test.seconds(0.6);
        EXPECT_EQ(table.content().children().size(), size_t(std::min(left, 6))) << left;
    }
}

// A map that is climbed: its upper part is out of reach at first.
TEST_F(Table, MayBeginAtTheFootAndEndEarly) {
    rows = 300;
    first = 80;
    table.setBottomUp(true);
    table.reload();
    EXPECT_EQ(table.cellAt(0)->toWorld({0, 0}).y, 0);
    EXPECT_EQ(table.cellAt(1)->toWorld({0, 0}).y, 80);
    table.setOffset(-1000 + 100);
    table.setContentSize({200, 1300});
    table.scrollTo(-1000, 0.5f);
    test.seconds(0.5);
    EXPECT_EQ(table.offset(), -1000);
    test.drag({100, 250}, {100, 50});
    test.seconds(3);
    EXPECT_EQ(table.offset(), table.endOffset());  // -1000: no further up
    table.setSize({200, 500});
    EXPECT_NE(table.cellAt(23), nullptr);
    EXPECT_LE(made, 12);
}

TEST(PageView, TurnsByFingerAndByCodeAndTellsOnce) {
    TestEngine test;
    PageView& pages = test.scene().add(make<PageView>(Size{300, 200}));
    for (int i = 0; i < 4; ++i) pages.addPage(make<Layout>());
    std::string told;
    pages.onPage([&](int page) { told += std::to_string(page); });
    test.drag({250, 100}, {60, 100});
    test.seconds(1);
    EXPECT_EQ(told, "1");
    test.drag({200, 100}, {185, 100}, 2);  // not far and not fast enough
    test.seconds(1);
    pages.goTo(3);
    test.seconds(1);
    pages.goTo(9, false);  // there already
    EXPECT_EQ(told, "13");
    test.drag({200, 100}, {50, 100});  // there is no fifth page
    test.seconds(1);
    EXPECT_EQ(pages.page(), 3);
    EXPECT_EQ(told, "13");
}

TEST(Slider, EveryAmountComesBackFromItsPlace) {
    TestEngine test;
    Slider& slider = test.scene().add(make<Slider>());
    slider.setSize({200, 30});
    slider.setPosition(300, 300);
    int told = 0;
    slider.onChange([&](int) { ++told; });
    for (const int stack : {1, 7, 15000})
        for (int amount = 0; amount <= stack; ++amount) {
            slider.setValue(int(std::int64_t(amount) * Slider::most / stack));
            const double back = std::round(double(slider.value()) * stack / Slider::most);
            ASSERT_EQ(int(back), amount);
        }
    EXPECT_EQ(told, 0);
    test.drag({300, 300}, {900, 300});
    EXPECT_EQ(slider.value(), Slider::most);
    EXPECT_GT(told, 1);
    slider.setValue(-5);
    EXPECT_EQ(slider.value(), 0);
}

TEST(Widgets, ACheckBoxTellsOfTapsAndMayBeSetBack) {
    TestEngine test;
    CheckBox& check = test.scene().add(make<CheckBox>());
    check.setSize({40, 40});
    check.setPosition(100, 100);
    std::string told;
    check.onChange([&](bool selected) {
        told += selected ? '1' : '0';
        check.setSelected(false);
    });
    check.setSelected(true);
    test.tap(check);
    test.tap(check);  // the other half of a double click
    test.seconds(0.5);
    test.tap(check);
    EXPECT_EQ(told, "01");
    EXPECT_FALSE(check.isSelected());

    Bar bar;
    for (const auto& [given, held] : {std::pair{-5.0, 0.0}, {33.3, 33.3}, {101.0, 100.0}, {NAN, 0.0}}) {
        bar.setPercent(given);
        EXPECT_EQ(bar.percent(), held);
    }
}

}  // namespace
