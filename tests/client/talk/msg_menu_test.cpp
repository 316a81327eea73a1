#include "talk/msg_menu.hpp"

#include <gmock/gmock.h>

#include "doors/talk.hpp"
#include "support/test_game.hpp"

TEST(MsgMenu, MarksWhatIsNewUntilItIsOpened) {
    struct Page : BaseUI {
        explicit Page(Session& session) : BaseUI(session, "DialogAsk") {}
    };
    Screens screens;
    screens.add<MsgMenu>(Doors::MsgMenu);
    for (const Door<>& room : {Doors::MsgInvite, Doors::ChatList}) screens.add<Page>(room);
    TestGame game(std::move(screens));
    Marks& marks = game.session.model.marks;
    marks.needUpdateMsgInvite = marks.needUpdateMsgNews = true;
    int homeUpdates = 0;
    game.session.model.eventManager.push(
        Hub::updateHomeScene, [&] { ++homeUpdates; }, game.session);

    game.session.panels.showMainPanel(Doors::MsgMenu);
    game.seconds(0.5);
    const auto marked = [&](const char* button) { return game.widget(button).find("iv_new")->isVisible(); };
    EXPECT_FALSE(marked("iv_other"));
    EXPECT_TRUE(marked("iv_invite"));
    EXPECT_FALSE(marked("iv_news"));  // not there yet

    game.tap("iv_news");
    EXPECT_TRUE(marks.needUpdateMsgNews);
    game.tap("iv_invite");
    EXPECT_TRUE(game.session.panels.getUIInRoot<Page>());
    EXPECT_FALSE(marks.needUpdateMsgInvite || marked("iv_invite"));
    EXPECT_EQ(homeUpdates, 1);

    marks.needUpdateTalkPrivate = true;
    game.session.model.eventManager.call(Hub::updateTalkMenu, 2);
    EXPECT_TRUE(marked("iv_other"));
}
