#include <gtest/gtest.h>

#include "engine/ui/button.hpp"
#include "support/test_engine.hpp"

TEST(Scene, ANodeMayRemoveItsParentInItsOwnTouch) {
    TestEngine test;
    test.engine.director.replaceScene(make<Scene>());
    Node& panel = test.scene().add(make<Layout>(Size{100, 100}));
    Button& close = panel.add(make<Button>());
    close.setSize({50, 50});
    close.setPosition(50, 50);
    int calls = 0;
    close.onTouch([&](Node& sender, Touch phase) {
        ++calls;
        if (phase != Touch::ended) return;
        sender.onTouch([&](Node&, Touch) { calls += 100; });
        panel.removeFromParent();
        EXPECT_EQ(sender.size().width, 50);  // still valid here
    });
    test.tap(close);
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(test.scene().children().empty());
    test.frames(1);
    test.tap({50, 50});
    EXPECT_EQ(calls, 2);
}
