#include "reward/tip_share.hpp"

TipShare::TipShare(Session& session, const Reward& reward)
    : TipCard(session, "Tip_Share", {.z = 1987, .fadeIn = 0.2f, .fadeOut = 0.5f, .swallows = false}) {
    Label& text = widget<Label>("tx_jd_x");
    text.setText(session.getText("Tip_5", reward.count));
    Image& picture = widget<Image>("money");
    picture.setPicture(rewardIcon(reward, session));
    picture.setPosition(text.position().x + text.size().width / 2 + 20, picture.position().y);
}
