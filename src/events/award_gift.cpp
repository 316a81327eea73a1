#include "events/award_gift.hpp"

#include "data/player_rules.hpp"
#include "reward/tip_item.hpp"
#include "shell/anim_utils.hpp"
#include "shell/press.hpp"

using namespace actions;

static int giftOf(size_t row) { return GameConst::commentGift + int(row); }

AwardGift::AwardGift(Session& session) : FairPanel(session, "Award_Gift") {
    for (size_t i = 0; i < rows.size(); ++i) {
        showRewards(session, *rows[i], "item", rewardsOfGift(giftOf(i), session));
        widget<Label>(*rows[i], "tx_day").setText(session.getText("Award_9", ratingDays[i]));
        onPress(*rows[i], rowPress, [this, i] {
            if (widget(*rows[i], "iv_gou").isVisible()) claim(giftOf(i), [this] { update(); });
        });
    }
    onClick("btn_go", [this] { rate(); });
    AnimUtils::turn(widget("rays"));
}

void AwardGift::onEnter() {
    FairPanel::onEnter();
    update();
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->setScale(0);
        stars[i]->run(sequence(delay(0.3f + 0.1f * float(i)), scaleTo(0.25f, 1).ease(Ease::backOut)));
    }
}

void AwardGift::update() {
    for (size_t i = 0; i < rows.size(); ++i) {
        const bool isOpen = isRatingGiftOpen(giftOf(i), session.model.scoreGift),
                   isTaken = isOpen && session.model.playerData.isGetGift(giftOf(i));
        widget(*rows[i], "iv_gou").setVisible(isOpen && !isTaken);
        widget<Image>(*rows[i], "iv_status")
            .setPicture(isTaken  ? "ui/ui_res/jiangli_7tian_yilingquzi_img.png"
                        : isOpen ? "ui/ui_res/jiangli_renwu_kelingqu_img.png"
                                 : "ui/ui_res/jiangli_renwu_jinxingzhong_img.png");
    }
}

// What the player says there stays between him and the store.
void AwardGift::rate() {
    engine().bridge->openMarket();
    session.tips.show(session.getText("Award_10"));
    for (Node* star : stars) AnimUtils::hop(*star);
}
