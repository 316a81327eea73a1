#pragma once

#include <string>

#include "core/files.hpp"
#include "engine/audio/sound.hpp"

// Music and sounds as the player wants them. The two switches belong to the device and outlive the program;
// what a scene asked for while music was off starts when it is on again.
class AudioManager {
public:
    // Reads the switches.
    AudioManager(Sound& sound, const WritableFileUtils& files);

    bool isMusicStateOff() const { return musicOff; }
    bool isEffectStateOff() const { return effectOff; }
    void setMusicStateOff(bool off);
    void setEffectStateOff(bool off);

    void playMusic(const std::string& file);  // over and over; goes on when it plays already
    void stopMusic() { sound.stopMusic(); }
    // While somebody speaks. It goes on where it was, if the player wants music.
    void pauseMusic() {
        if (!musicOff) sound.pauseMusic();
    }
    void resumeMusic() {
        if (!musicOff) sound.resumeMusic();
    }
    void playEffect(const std::string& file);
    void stopAllEffects() { sound.stopAllEffects(); }

private:
    void saveMusicState() const;

    Sound& sound;
    const WritableFileUtils& files;
    bool musicOff = false;
    bool effectOff = false;
    std::string curMusic;
};
