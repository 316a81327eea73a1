#include "shell/colors.hpp"

#include "data/game_const.hpp"

struct Palette {
    Color quality[5];
    Color other;

    Color of(int number) const { return number >= 1 && number <= 5 ? quality[number - 1] : other; }
};

static constexpr Color green = onLacquer.good, azure{69, 218, 254}, violet{255, 120, 255}, amber{255, 153, 0};

Color getColorByType(int quality) {
    static constexpr Palette colors{{white, green, {51, 204, 255}, violet, amber}, white};
    return colors.of(quality);
}

Color getColorByPetSkillLevel(int quality) { return getColorByType(quality); }

Color getItemColor(int quality) {
    static constexpr Palette colors{{white, green, azure, violet, violet}, violet};
    return colors.of(quality);
}

Color getColorBySex(int sex) { return sex == GameConst::PLAYER_MALE ? azure : Color{255, 102, 102}; }

std::string getEquipNatureColor(int quality, const std::string& text) {
    static constexpr const char* marks[] = {"#cFFFFFF", "#c5FE070", "#c45DAFE", "#cFF78FF", "#cFF9900"};
    return marks[quality >= 1 && quality <= 4 ? quality - 1 : 4] + text;
}
