#include "login/dialog_notice.hpp"

static const std::string& noticeAddress(const Session& session) {
    switch (ServerType(session.settings.SERVER_TYPE)) {
    case ServerType::local: break;
    case ServerType::android: return session.urls.TX_NOTICE_ADRESS;
    case ServerType::ios: return session.urls.IOS_NOTICE_ADRESS;
    }
    return session.urls.LOCAL_NOTICE_ADRESS;
}

DialogNotice::DialogNotice(Session& session) : BaseDialog(session, "DialogNotice") {
    openCallback = [this] { showPage(); };
    onClick("btn_close", [this] { close(); });
}

void DialogNotice::showPage() {
    const Node& area = widget("ly_web");
    engine().bridge->addWebView(engine().screen.toDevice(area.worldTransform().bounds(area.bounds())),
                                noticeAddress(session));
}

void DialogNotice::runOutAnim(const std::function<void()>& ended) {
    engine().bridge->removeWebView();
    BaseDialog::runOutAnim(ended);
}
