#include "rise/gains.hpp"

#include "core/string_utils.hpp"
#include "engine/ui/label.hpp"

std::vector<Gain> describeGains(const Session& session, const PlayerValues& values) {
    static constexpr struct {
        const char* title;
        double PlayerValues::*value;
        const char* unit;
    } stats[] = {{"Role_1", &PlayerValues::attack, ""},
                 {"Role_2", &PlayerValues::hp, ""},
                 {"Role_3", &PlayerValues::speed, ""},
                 {"Role_4", &PlayerValues::crit, "%"}};
    std::vector<Gain> gains;
    for (const auto& [title, value, unit] : stats)
        if (values.*value > 0)
            gains.push_back({session.getText(title), "+" + StringUtils::text(values.*value) + unit});
    if (values.fury > 0)
        gains.push_back(
            {session.getText("Role_14"), session.getText("Role_15", StringUtils::text(values.fury))});
    return gains;
}

void showGains(Node& within, const std::vector<Gain>& gains) {
    constexpr size_t lines = 2;
    for (size_t i = 0; i < lines; ++i) {
        Node* line = within.find("gain" + std::to_string(i + 1));
        if (!line) continue;
        line->setVisible(i < gains.size());
        if (i >= gains.size()) continue;
        if (auto* title = line->find<Label>("title")) title->setText(gains[i].title);
        if (auto* value = line->find<Label>("value")) value->setText(gains[i].value);
    }
}
