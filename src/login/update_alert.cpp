#include "login/update_alert.hpp"

#include <algorithm>

UpdateAlert::UpdateAlert(Session& session, std::string text) : BaseUI(session, "UpdateAlert") {
    std::replace(text.begin(), text.end(), '&', '\n');
    widget<Label>("contentTxt").setText(text);
    onClick("updateBtn", [] { engine().bridge->openMarket(); });
}
