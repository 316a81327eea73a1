#pragma once

#include "shell/base_ui.hpp"

// A page of the opening film. The layout holds all that appears on it; of its nodes "nv" and "nan" a woman
// sees the one, a man the other. The page tells its story in beats, and may be skipped up to its end.
class Cartoon : public BaseUI {
public:
    // Turns to another page.
    using Turn = std::function<void(int page)>;

protected:
    Cartoon(Session& session, const std::string& layout, Turn turn);

    // What happens, so many seconds after the beat before.
    struct Beat {
        float wait;
        std::function<void()> act;
    };
    void tell(std::vector<Beat> beats);
    // What the last beat leads to, and a skip at once.
    virtual void end() = 0;

    // ---- What happens in a beat

    // A picture comes from beside the screen, or goes there.
    void moveInFrom(const std::string& name, Vec2 from);
    void moveOut(const std::string& name, Vec2 by);
    void fade(const std::string& name, float seconds);
    // A bubble grows from its tail, showing one of its lines.
    void say(const std::string& bubble, std::string_view line = "");
    void hush(const std::string& bubble);
    void shake();
    void sound(const char* file) { session.audio.playEffect(file); }
    // An effect plays once at a place of the screen.
    Armature& play(const GameConst::Animation& effect, Node& parent, Vec2 at, std::function<void()> ended);
    // Somebody breathes, as long as he is there.
    static void breathe(Node& body);

    // The film waits for the player: these buttons appear and pulse.
    void offer(const std::string& button, std::function<void()> chosen);

    const Turn turn;
    const bool isWoman;
    const std::string own, other;  // how the names of the player's pictures begin, and those of the friend
};

// The page of that number; beyond the last one there is none.
std::shared_ptr<Cartoon> makeCartoon(Session& session, int page, const Cartoon::Turn& turn);
