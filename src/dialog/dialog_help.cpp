#include "dialog/dialog_help.hpp"

DialogHelp::DialogHelp(Session& session, const std::string& prefix) : BaseDialog(session, "DialogHelp") {
    auto& list = widget<ListView>("lv_text");
    for (int number = 1;; ++number) {
        const LanguageRow* text = session.tables.language.getVarByName(prefix + "_" + std::to_string(number));
        if (!text) break;
        widget<Label>(list.append(), "li_text").setText(text->chs);
    }
    onClick("btn_close", [this] { close(); });
}
