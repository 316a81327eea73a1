#include "engine/platform/mixer_sound.hpp"

#include <SDL2/SDL.h>

#include "core/log.hpp"

MixerSound::MixerSound(const Files& files) : files(files) {
    constexpr int rate = 44100, channels = 2, buffer = 1024;
    const auto start = [] {
        return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
               Mix_OpenAudio(rate, MIX_DEFAULT_FORMAT, channels, buffer) == 0;
    };
    open = start();
    if (!open) {
        Log::warn("no sound: {}", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);  // so that tracks still end in their time
        open = start();
    }
    if (!open) return;
    Mix_AllocateChannels(24);
    Mix_ReserveChannels(1);
}

MixerSound::~MixerSound() {
    stopMusic();
    stopVoice();
    Mix_HaltChannel(-1);
    for (const auto& [path, chunk] : effects)
        if (chunk) Mix_FreeChunk(chunk);
    if (open) Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void MixerSound::playMusic(const std::string& path) {
    stopMusic();
    const auto file = files.find(path);
    if (!open || !file) return file ? void() : Log::warnOnce("sound {}: no such file", path);
    music = Mix_LoadMUS(file->c_str());
    if (!music) return Log::warnOnce("sound {}: {}", path, Mix_GetError());
    Mix_PlayMusic(music, -1);
}

void MixerSound::stopMusic() {
    if (!music) return;
    Mix_HaltMusic();
    Mix_FreeMusic(music);
    music = nullptr;
}

void MixerSound::pauseMusic() { Mix_PauseMusic(); }
void MixerSound::resumeMusic() { Mix_ResumeMusic(); }
bool MixerSound::isMusicPlaying() const { return music && Mix_PlayingMusic() && !Mix_PausedMusic(); }

void MixerSound::playEffect(const std::string& path) {
    if (!open) return;
    const auto [entry, added] = effects.try_emplace(path, nullptr);
    if (added) {
        if (const auto file = files.find(path)) entry->second = Mix_LoadWAV(file->c_str());
        if (!entry->second) Log::warnOnce("sound {}: missing or damaged", path);
    }
    if (entry->second) Mix_PlayChannel(-1, entry->second, 0);
}

void MixerSound::stopAllEffects() {
    for (int channel = voiceChannel + 1; open && channel < Mix_AllocateChannels(-1); ++channel)
        Mix_HaltChannel(channel);
}

void MixerSound::playVoice(const std::string& file) {
    stopVoice();
    if (!open) return;
    voice = Mix_LoadWAV(file.c_str());
    if (!voice) return Log::warn("voice {}: {}", file, Mix_GetError());
    Mix_PlayChannel(voiceChannel, voice, 0);
}

void MixerSound::stopVoice() {
    if (!voice) return;
    Mix_HaltChannel(voiceChannel);
    Mix_FreeChunk(voice);
    voice = nullptr;
}
