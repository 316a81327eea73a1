#include "pets/pet_warn_panel.hpp"

#include "config/config_pet.hpp"
#include "shell/cells.hpp"
#include "shell/colors.hpp"

static constexpr int watchedGrades = 3;

PetWarnPanel::PetWarnPanel(Session& session, std::function<void(const PetBands&)> set)
    : BaseDialog(session, "PetWarnPanel"), bands(readPetBands(session.model)) {
    bands.resize(watchedGrades);
    for (int grade = 1; grade <= watchedGrades; ++grade) addBand(grade);
    onClick("btn_close", [this] { close(); });
    onClick("btn_ok", [this, set = std::move(set)] {
        savePetBands(this->session.model, bands);
        set(bands);
        close();
    });
}

void PetWarnPanel::addBand(int grade) {
    const PetGrowRow& grown = *session.tables.petGrow.getVarById(grade);
    PetBand& band = bands[size_t(grade - 1)];
    constexpr int usual = 9;  // tenths below the best of the grade
    const int least = band.max ? band.min : grown.grow_max - usual;
    band.max = grown.grow_max;

    static constexpr int faces[] = {10013, 10001, 10021};
    static constexpr const char* texts[] = {"Pet_59", "Pet_60", "Pet_61"};
    Node& row = widget("band" + std::to_string(grade));
    Node& face = widget(row, "pet");
    showPet(session, face, {.roleId = faces[grade - 1], .grow = grown.grow_max});
    auto& range = widget<Label>(row, "txt_range");
    range.setTextColor(getColorByPetSkillLevel(grade));

    auto& box = widget<CheckBox>(row, "checkBox");
    const auto select = [&band, &face](bool selected) {
        band.selected = selected;
        face.setOpacity(selected ? 255 : 110);
    };
    box.setSelected(band.selected);
    select(band.selected);
    box.onChange(select);

    steps.emplace_back(row, grown.grow_max - grown.grow_min, [this, &band, &range, &grown, grade](int step) {
        band.min = grown.grow_min + step;
        range.setText(session.getText(texts[grade - 1]) + band.range());
    });
    steps.back().setNumber(least - grown.grow_min);
}
