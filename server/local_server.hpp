#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "core/clock.hpp"
#include "core/result.hpp"
#include "server/world_fault.hpp"

class GameServer;

// The game's whole other side over HTTP: commands, gateway, sign-in check, updates, pages, pictures of
// players and reports. Runs in threads of its own.
class LocalServer {
public:
    struct Options {
        std::filesystem::path program;  // where "res/" and "server/" lie
        // The world and everything else that is kept. Updates lie below "ovth/".
        std::filesystem::path folder;
        std::string host = "127.0.0.1";
        int port = 0;                            // 0: a free one
        std::string address;                     // what clients call it, where that isn't host and port
        std::filesystem::path certificate, key;  // for https, which clients want beyond this machine
        std::optional<double> time;              // sets the world's clock
        // Whether an account that nobody owns can be entered by its name alone. By default only where nobody
        // else can come: on this machine, without an address for others.
        std::optional<bool> openSignIn;
        int newcomers = 20;  // accounts an hour that may be new from one address
        const Clock& device = systemClock;
        bool lives = true;  // the world, by itself; else by game().live()
    };

    LocalServer();
    ~LocalServer();

    // The address below which everything is found.
    Result<std::string> start(const Options& options);
    // What kept the last start from opening the world.
    WorldFault::Kind fault() const { return worldFault; }
    // Ends what is being answered first.
    void stop();

    // For tests and tools; only while it runs.
    GameServer& game();

private:
    struct Running;
    std::unique_ptr<Running> running;
    WorldFault::Kind worldFault = WorldFault::other;
};
