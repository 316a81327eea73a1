#include "server/local_server.hpp"

#include <fmt/format.h>
#include <httplib.h>

#include <thread>

#include "config/settings.hpp"
#include "core/files.hpp"
#include "net/gate_way_manager.hpp"
#include "net/update_list.hpp"
#include "server/game_server.hpp"
#include "server/residents.hpp"

namespace fs = std::filesystem;

constexpr size_t largestRequest = 1 << 20;
// A client holds several connections open, and each of them a thread.
constexpr size_t threads = 64;

struct LocalServer::Running {
    std::unique_ptr<httplib::Server> http;
    std::unique_ptr<GameServer> game;
    std::string address;
    fs::path program, folder;
    std::thread thread;

    void serve();
    void serveFiles();
    std::string gateways() const;
    void takePicture(const httplib::Request& request, httplib::Response& response);
    void takeVoice(const httplib::Request& request, httplib::Response& response);
};

LocalServer::LocalServer() = default;
LocalServer::~LocalServer() { stop(); }

static bool isThisMachine(const std::string& host) {
    return host == "localhost" || host == "::1" || host.starts_with("127.");
}

Result<std::string> LocalServer::start(const Options& options) {
    stop();
    auto next = std::make_unique<Running>();
    const bool secure = !options.certificate.empty();
    if (secure)
        next->http = std::make_unique<httplib::SSLServer>(options.certificate.c_str(), options.key.c_str());
    else
        next->http = std::make_unique<httplib::Server>();
    httplib::Server& http = *next->http;
    if (!http.is_valid()) return Failure{"cannot use the certificate " + options.certificate.string()};
    http.new_task_queue = [] { return new httplib::ThreadPool(threads); };
    http.set_tcp_nodelay(true);
    http.set_payload_max_length(largestRequest);
    http.set_keep_alive_max_count(1 << 30);
    http.set_keep_alive_timeout(1);  // stopping waits for idle connections

    const int port = options.port ? (http.bind_to_port(options.host, options.port) ? options.port : -1)
                                  : http.bind_to_any_port(options.host);
    if (port <= 0) return Failure{fmt::format("cannot listen on {}:{}", options.host, options.port)};
    next->address = options.address.empty()
                        ? fmt::format("{}://{}:{}", secure ? "https" : "http", options.host, port)
                        : options.address;
    next->program = options.program;
    next->folder = options.folder;
    try {
        fs::create_directories(options.folder);
        next->game = std::make_unique<GameServer>(
            GameServer::Options{.world = options.folder / "world.db",
                                .program = options.program,
                                .address = next->address,
                                .openSignIn = options.openSignIn.value_or(isThisMachine(options.host))});
        next->game->change([&](World& world) {
            if (options.time) world.setTime(*options.time);
            seedWorld(world);
        });
    } catch (const std::exception& error) {
        return Failure{error.what()};
    }
    next->serve();
    next->thread = std::thread([&http] { http.listen_after_bind(); });
    while (!http.is_running()) std::this_thread::yield();  // or an early stop would be missed
    running = std::move(next);
    return running->address;
}

void LocalServer::stop() {
    if (!running) return;
    running->http->stop();
    running->thread.join();
    running.reset();
}

GameServer& LocalServer::game() { return *running->game; }

void LocalServer::Running::serve() {
    const auto json = [](httplib::Response& response, const std::string& text) {
        response.set_content(text, "application/json");
    };
    http->Post("/game", [=, this](const httplib::Request& request, httplib::Response& response) {
        json(response, game->answer(request.body));
    });
    // All players of a line have the same game server.
    http->Post("/gateway/[12]", [this](const httplib::Request& request, httplib::Response& response) {
        const std::string prefix = GateWayManager::lookupPrefix;
        const bool known = request.body.starts_with(prefix) && request.body.size() > prefix.size();
        response.set_content(known ? address + "/game" : "-1", "text/plain");
    });
    http->Post("/check", [=, this](const httplib::Request& request, httplib::Response& response) {
        json(response, game->checkSignIn(request.body));
    });
    http->Post("/avatar/upImg.do", [this](const httplib::Request& request, httplib::Response& response) {
        takePicture(request, response);
    });
    http->Post("/avatar/upVoice.do", [this](const httplib::Request& request, httplib::Response& response) {
        takeVoice(request, response);
    });
    serveFiles();
}

// Some builds find the gateways by the version that is installed. Here all versions have the same.
std::string LocalServer::Running::gateways() const {
    std::vector<UpdateEntry> versions =
        parseUpdateList(readWhole(folder / "ovth/ios/update.txt").value_or(""));
    versions.push_back({.version = Settings().VERSION_VALUE});
    Json gateways;
    for (const UpdateEntry& entry : versions)
        gateways[std::to_string(entry.version)] = fmt::format("{0}/gateway/1#{0}/gateway/2", address);
    return writeJson(gateways);
}

void LocalServer::Running::serveFiles() {
    const auto serve = [](const fs::path& base, const std::string& name, const char* type,
                          httplib::Response& response) {
        const std::optional<std::string> content = isSafeName(name) ? readWhole(base / name) : std::nullopt;
        if (content)
            response.set_content(*content, type);
        else
            response.status = 404;
        return content.has_value();
    };
    http->Get("/ovth/ios/gateways.json", [=, this](const httplib::Request&, httplib::Response& response) {
        response.set_content(gateways(), "application/json");
    });
    http->Get("/(ovth|report|avatar)/(.+)",
              [=, this](const httplib::Request& request, httplib::Response& response) {
                  const std::string name = request.matches[2];
                  const bool found = serve(folder / std::string(request.matches[1]), name,
                                           "application/octet-stream", response);
                  if (!found && name.ends_with("/update.txt")) {  // nothing to install
                      response.status = 200;
                      response.set_content("", "text/plain");
                  }
              });
    http->Get("/(notice|activity)", [=, this](const httplib::Request& request, httplib::Response& response) {
        serve(program / "server/pages", std::string(request.matches[1]) + ".txt", "text/plain; charset=utf-8",
              response);
    });
}

// "?playerId=…&size=s&img=3"; the body is the session's key, a line feed and the picture.
void LocalServer::Running::takePicture(const httplib::Request& request, httplib::Response& response) {
    const std::string playerId = request.get_param_value("playerId");
    const size_t keyEnd = std::min(request.body.find('\n'), request.body.size());
    const std::string_view picture =
        std::string_view(request.body).substr(std::min(keyEnd + 1, request.body.size()));
    const std::string name =
        fmt::format("{}/{}/{}.jpg", playerId, request.get_param_value("size") == "b" ? "b" : "s",
                    std::atoi(request.get_param_value("img").c_str()));
    if (!game->isSignedIn(playerId, request.body.substr(0, keyEnd))) {
        response.status = 403;
    } else if (!isSafeName(name) || !picture.starts_with("\xff\xd8\xff")) {
        response.status = 400;
    } else {
        const fs::path path = folder / "avatar" / name;
        fs::create_directories(path.parent_path());
        if (!writeWhole(path, picture)) response.status = 500;
    }
}

// "?playerId=…"; the body is the session's key, a line feed and the sound. Answers with its address.
void LocalServer::Running::takeVoice(const httplib::Request& request, httplib::Response& response) {
    const std::string playerId = request.get_param_value("playerId");
    const size_t keyEnd = std::min(request.body.find('\n'), request.body.size());
    const std::string_view sound =
        std::string_view(request.body).substr(std::min(keyEnd + 1, request.body.size()));
    if (!game->isSignedIn(playerId, request.body.substr(0, keyEnd))) {
        response.status = 403;
    } else if (!isSafeName(playerId) || !sound.starts_with("RIFF")) {
        response.status = 400;
    } else {
        const std::string name =
            fmt::format("avatar/{}/voice/{:x}.wav", playerId, std::hash<std::string_view>()(sound));
        fs::create_directories((folder / name).parent_path());
        if (!writeWhole(folder / name, sound)) response.status = 500;
        response.set_content(address + "/" + name, "text/plain");
    }
}
