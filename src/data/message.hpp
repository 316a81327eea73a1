#pragma once

#include <optional>
#include <string>

#include "core/time_utils.hpp"
#include "data/person.hpp"

// A chat line, an invitation or a piece of news. The letters stand for the sender (f) and the receiver (p):
// id, name, sex, level, picture.
struct Message {
    std::string id;
    std::string fd;
    std::string fn;
    int fs = 0;
    int fl = 0;
    int fi = 0;
    std::string pd;
    std::string pn;
    int ps = 0;
    int pl = 0;
    int pi = 0;
    std::string ct;
    std::string ds;
    std::string pe;
    int st = 0;      // its kind
    std::string ti;  // when it was sent, in milliseconds

    int flag = 0;              // 1: a private message not yet opened
    std::int64_t oldTime = 0;  // cursor of the reply that brought it: sent back to get only newer ones
    std::string date;          // the day, on the first message of a day

    static constexpr int voice = 100;  // kinds that rules know
    // What a chat takes, in characters. An emoticon has four: "/012".
    static constexpr int longestText = 28;

    // Place and size of its chat bubble, worked out by the screen that first shows it.
    struct Bubble {
        float bgWidth = 0, bgHeight = 0;
        float textWidth = 0, textHeight = 0;
        float richX = 0, richY = 0;
        float cellHeight = 0;
    };
    mutable std::optional<Bubble> bubble;

    Seconds time() const;
    bool isVoice() const { return st == voice; }
    // Seconds and address of a voice message, whose content joins them by "&". It comes from other players.
    int voiceLen() const;
    std::string voiceUrl() const;
    // Whether its sender has left it on the server that keeps the players' files: nothing else is fetched.
    bool isVoiceOn(const std::string& playerFiles) const;

    static void fields(auto&& field) {
        field("id", &Message::id);
        field("fd", &Message::fd);
        field("fn", &Message::fn);
        field("fs", &Message::fs);
        field("fl", &Message::fl);
        field("fi", &Message::fi);
        field("pd", &Message::pd);
        field("pn", &Message::pn);
        field("ps", &Message::ps);
        field("pl", &Message::pl);
        field("pi", &Message::pi);
        field("ct", &Message::ct);
        field("ds", &Message::ds);
        field("pe", &Message::pe);
        field("st", &Message::st);
        field("ti", &Message::ti);
        field("flag", &Message::flag);
        field("oldTime", &Message::oldTime);
        field("date", &Message::date);
    }
};

Person senderOf(const Message& message);
Person receiverOf(const Message& message);
