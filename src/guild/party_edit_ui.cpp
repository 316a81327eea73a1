#include "guild/party_edit_ui.hpp"

#include <nlohmann/json.hpp>

#include "data/party_rules.hpp"
#include "engine/ui/text_field.hpp"
#include "guild/party_requests.hpp"

PartyEditUI::PartyEditUI(Session& session) : PartyDialog(session, "party_edit") {
    const auto& party = session.model.party.partyData;
    TextField &number = widget<TextField>("qq_label"), &notice = widget<TextField>("gonggao_label"),
              &declaration = widget<TextField>("xuanyan_label");
    number.setMaxLength(PartyRules::longestNumber);
    for (TextField* text : {&notice, &declaration}) text->setMaxLength(PartyRules::longestNotice);
    if (party) {
        number.setText(party->qq);
        notice.setText(party->tongBroadcast);
        declaration.setText(party->desn);
    }
    onClick("ok_btn", [&, this] {
        const Json texts = {{"broad", notice.text()}, {"qq", number.text()}, {"desn", declaration.text()}};
        PartyRequests::send(this->session, PartyRequests::edit, texts, *this,
                            [this](const Json&) { close(); });
    });
    onClick("close_btn", [this] { close(); });
    returnPresses("ok_btn");
}
