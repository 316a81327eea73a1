#pragma once

#include "core/loaders.hpp"
#include "shell/session.hpp"

// Plays voice messages, one at a time, and fetches what isn't here yet. The music pauses meanwhile.
class VoicePlayer : public Owner {
public:
    // `changed` runs when one begins, ends, or has come.
    VoicePlayer(Session& session, std::function<void()> changed);

    bool isHere(const std::string& address) const { return loader.isVoiceExist(address); }
    bool isPlaying(const std::string& address) const { return !address.empty() && address == voiceUrl; }
    // What plays already stops.
    void toggle(const std::string& address);
    void stop();

private:
    void play();

    Session& session;
    const std::function<void()> changed;
    VoiceLoader loader;
    std::string voiceUrl;  // also while it is fetched
};

// The button that one holds to speak. Let go, what was said is uploaded; with the finger off the button it is
// thrown away.
class VoiceRecorder : public Owner {
public:
    // `signs` shows "recordAnim" or "iv_record_stop". `said` gets the content of the message to send.
    VoiceRecorder(Session& session, Node& button, Node& signs, VoicePlayer& player,
                  std::function<void(const std::string& content)> said);

    // The chat is left.
    void stop();

private:
    enum State { idle, records, uploads };

    void onRecordTouch(const Node& button, Touch phase);
    void start();
    void end(bool sends);
    void showSign(bool cancels);

    Session& session;
    Node& signs;
    VoicePlayer& player;
    const std::function<void(const std::string&)> said;
    State state = idle;
    std::uint32_t startFrame = 0;
};
