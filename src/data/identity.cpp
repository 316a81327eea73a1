#include "data/identity.hpp"

#include "data/cached_list_files.hpp"

#include <algorithm>

constexpr std::string_view fileName = "character.data";

std::vector<Character> CharacterList::read() const {
    return listFrom<Character>(parseJson(files.readFile(fileName)));
}

void CharacterList::saveCharacterData(const Character& character) const {
    std::vector<Character> characters = read();
    const auto known = std::find_if(characters.begin(), characters.end(), [&](const Character& one) {
        return one.openId == character.openId && one.playerId == character.playerId;
    });
    if (known == characters.end())
        characters.push_back(character);
    else if (known->level != character.level || known->name != character.name)
        *known = character;
    else
        return;
    files.saveFile(fileName, writeJson(writeValue(characters)));
}

std::vector<Character> CharacterList::getCharactersByOpenId(const std::string& openId) const {
    std::vector<Character> characters = read();
    std::erase_if(characters, [&](const Character& one) { return one.openId != openId; });
    return characters;
}
