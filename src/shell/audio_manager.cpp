#include "shell/audio_manager.hpp"

#include <nlohmann/json.hpp>

#include "core/json.hpp"

static constexpr char stateFile[] = "musicInfo.data";
// How the file says it.
static constexpr int stateOn = 1, stateOff = 2;

AudioManager::AudioManager(Sound& sound, const WritableFileUtils& files) : sound(sound), files(files) {
    const Json state = parseJson(files.readFile(stateFile));
    musicOff = readInt(state, "musicOff", stateOn) != stateOn;
    effectOff = readInt(state, "effectOff", stateOn) != stateOn;
}

void AudioManager::saveMusicState() const {
    files.saveFile(stateFile, writeJson({{"musicOff", musicOff ? stateOff : stateOn},
                                         {"effectOff", effectOff ? stateOff : stateOn}}));
}

void AudioManager::setMusicStateOff(bool off) {
    musicOff = off;
    if (off)
        stopMusic();
    else if (!curMusic.empty())
        playMusic(curMusic);
    saveMusicState();
}

void AudioManager::setEffectStateOff(bool off) {
    effectOff = off;
    saveMusicState();
}

void AudioManager::playMusic(const std::string& file) {
    if (!musicOff && (!sound.isMusicPlaying() || file != curMusic)) sound.playMusic(file);
    curMusic = file;
}

void AudioManager::playEffect(const std::string& file) {
    if (!effectOff) sound.playEffect(file);
}
