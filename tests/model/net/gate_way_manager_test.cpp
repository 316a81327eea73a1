#include "net/gate_way_manager.hpp"

#include <gmock/gmock.h>

#include "net/update_list.hpp"
#include "support/device.hpp"
#include "support/recorded_screen.hpp"
#include "support/scripted_http.hpp"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct GateWay : testing::Test, Owner {
    Device device;
    std::unique_ptr<Model> model = device.signIn("77");
    Loop loop;
    ScriptedHttp http{loop};
    NetHttpManager native{http};
    RecordedScreen screen;
    UrlConfig urls{"https://play.example", model->identity.serverId};
    GateWayManager gateWay{{}, urls, native, *model, screen};
    std::vector<std::string> heard;

    GateWay() { gateWay.setGateWayIp("https://ignored.example"); }
    void look() {
        gateWay.getGateWay("77b", [this](bool failed) { heard.push_back(failed ? "failed" : "found"); });
    }
};

TEST_F(GateWay, PointsTheRequestsAtTheServerItNames) {
    look();
    EXPECT_EQ(http.waiting[0].sent.address, "https://play.example/gateway/2");
    EXPECT_TRUE(http.waiting[0].sent.body.ends_with("77b"));
    http.answer("https://one.example/game");
    loop.deliver();
    EXPECT_THAT(heard, ElementsAre("found"));
    EXPECT_THAT(screen.take(), ElementsAre("busy later", "idle"));
    native.SendHttpRequest("{}", {});
    EXPECT_EQ(http.waiting[0].sent.address, "https://one.example/game");
}

TEST_F(GateWay, TakesNothingButAServersAddress) {
    for (const char* answer :
         {"-1", "", "<html>", "http://one.example/game", "file:///game", "https://", "https://a b"}) {
        heard.clear();
        look();
        http.answer(answer);
        loop.deliver();
        EXPECT_THAT(heard, IsEmpty()) << answer;
        EXPECT_EQ(screen.take().back(), "alert Net_1");
        screen.alert.confirmed();
        EXPECT_THAT(heard, ElementsAre("failed"));
    }
}

TEST_F(GateWay, DevelopersServersNeedNoLookup) {
    GateWayManager chosen({.selectVisible = true}, urls, native, *model, screen);
    int found = 0;
    chosen.getGateWay("77", [&](bool) { found++; });  // none chosen, and there are none
    EXPECT_EQ(http.waiting.size(), 1u);
    urls.OSKA_ADRESS = "https://oska.example/game";
    chosen.setGateWayIp(urls.OSKA_ADRESS);
    chosen.getGateWay("77", [&](bool) { found++; });
    EXPECT_EQ(found, 1);
    chosen.getGateWay("", [&](bool) { found++; });
    EXPECT_EQ(found, 1);
}

TEST(UrlConfig, EachLineHasItsAddresses) {
    int serverId = 1;
    UrlConfig urls("https://play.example", serverId);
    const std::string first = urls.getWarReportUrl("3_2_1.txt");
    EXPECT_TRUE(first.ends_with("/3_2_1.txt"));
    serverId = 2;
    EXPECT_NE(urls.getWarReportUrl("3_2_1.txt"), first);
    EXPECT_EQ(urls.getServerName(), "再续前缘");

    const auto after = [&](const char* text) {
        UrlConfig changed("", serverId);
        changed.setIOSGateway("one#two");
        changed.setIOSGateway(text);
        return changed.serverConfig[0].iosServerIp + "," + changed.serverConfig[1].iosServerIp;
    };
    EXPECT_EQ(after("a#b#c"), "a,b");
    EXPECT_EQ(after("a"), "a,two");
    EXPECT_EQ(after("a#"), "a,");
}

TEST(UpdateList, ReadsWholeLines) {
    const auto entries = parseUpdateList(
        "1.0.91#1091#a.zip#3M#2015-06-01\r\nno version\n1.1#1100#b.zip#9M#2015-07-01#new&app#really\n"
        "1.2#1200#c.zip#1M#2015-08-01#later\n1.3#1300#unfinished");
    ASSERT_EQ(entries.size(), 3u);
    EXPECT_EQ(entries[0].resName, "a.zip");
    EXPECT_EQ(entries[0].version, 1091);
    EXPECT_EQ(checkImportantUpdate(entries), "new&app#really");
    EXPECT_EQ(checkImportantUpdate({}), "");
}

}  // namespace
