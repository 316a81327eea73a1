#include "server/local_server.hpp"
#include "server/activities.hpp"

#include <fmt/format.h>
#include <httplib.h>

#include <thread>

#include "config/settings.hpp"
#include "core/files.hpp"
#include "net/gate_way_manager.hpp"
#include "net/update_list.hpp"
#include "server/game_server.hpp"
#include "server/party_life.hpp"
#include "server/party_war.hpp"
#include "server/pay_order.hpp"
#include "server/refusal.hpp"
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

// Oldest first.
static std::vector<fs::path> filesOf(const fs::path& folder) {
    std::vector<std::pair<fs::file_time_type, fs::path>> files;
    std::error_code gone;  // another thread may have removed one
    for (const auto& entry : fs::directory_iterator(folder))
        files.emplace_back(fs::last_write_time(entry, gone), entry);
    std::sort(files.begin(), files.end());
    std::vector<fs::path> paths;
    for (auto& [time, path] : files) paths.push_back(std::move(path));
    return paths;
}

static bool isThisMachine(const std::string& host) {
    return host == "localhost" || host == "::1" || host.starts_with("127.");
}

Result<std::string> LocalServer::start(const Options& options) {
    stop();
    worldFault = WorldFault::other;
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
    // Not the library's choice, which lets a second server listen on the same port.
    http.set_socket_options([](socket_t socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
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
        next->game = std::make_unique<GameServer>(GameServer::Options{
            .world = options.folder / "world.db",
            .program = options.program,
            .address = next->address,
            .openSignIn =
                options.openSignIn.value_or(options.address.empty() && isThisMachine(options.host))});
        next->game->change([&](World& world) {
            if (options.time) world.setTime(*options.time);
            seedWorld(world);
            foundResidentParties(world);
            warNow(world);  // before anybody joins who would be paid for last week's
        });
    } catch (const WorldFault& fault) {
        worldFault = fault.kind;
        return Failure{fault.what()};
    } catch (const fs::filesystem_error& error) {
        const bool full = error.code() == std::errc::no_space_on_device;
        worldFault = full ? WorldFault::diskFull : WorldFault::noRights;
        return Failure{error.what()};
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
    // No client packs what it sends, and a small packed request can be huge.
    http->set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        if (!request.has_header("Content-Encoding")) return httplib::Server::HandlerResponse::Unhandled;
        response.status = 415;
        return httplib::Server::HandlerResponse::Handled;
    });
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
    http->Post("/pay", [this](const httplib::Request& request, httplib::Response& response) {
        try {
            game->change([&](World& world) { settleOrder(world, parseJson(request.body)); });
        } catch (const Refusal&) {
            response.status = 404;
        }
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
    http->Get("/report/[12]/([0-9_]+)_([123]).txt",
              [this](const httplib::Request& request, httplib::Response& response) {
                  try {
                      game->change([&](World& world) {
                          const int team = std::stoi(request.matches[2]);
                          response.set_content(writeJson(warReport(world, request.matches[1], team)),
                                               "application/json");
                      });
                  } catch (const Refusal&) {
                      response.status = 404;
                  }
              });
    http->Get("/(ovth|avatar)/(.+)", [=, this](const httplib::Request& request, httplib::Response& response) {
        const std::string name = request.matches[2];
        const bool found =
            serve(folder / std::string(request.matches[1]), name, "application/octet-stream", response);
        if (!found && name.ends_with("/update.txt")) {  // nothing to install
            response.status = 200;
            response.set_content("", "text/plain");
        }
    });
    http->Get("/(notice|activity)", [=, this](const httplib::Request& request, httplib::Response& response) {
        const std::string name = request.matches[1];
        serve(program / "server/pages", name + ".txt", "text/plain; charset=utf-8", response);
        if (name == "activity")
            game->change([&](World& world) { response.body = activityPage(world, response.body); });
    });
}

// What players send in: the body is the session's key, a line feed and the file.
struct Upload {
    std::string playerId;
    std::string_view file;
    int status;  // 0: it may be kept
};

static Upload readUpload(GameServer& game, const httplib::Request& request, std::string_view beginning) {
    Upload upload{request.get_param_value("playerId"), request.body, 0};
    const size_t keyEnd = std::min(request.body.find('\n'), request.body.size());
    upload.file.remove_prefix(std::min(keyEnd + 1, request.body.size()));
    if (!game.isSignedIn(upload.playerId, request.body.substr(0, keyEnd)))
        upload.status = 403;
    else if (!isPlainName(upload.playerId) || !upload.file.starts_with(beginning))
        upload.status = 400;
    return upload;
}

// "?playerId=…&size=s&img=3&site=1". The big one comes last.
void LocalServer::Running::takePicture(const httplib::Request& request, httplib::Response& response) {
    const Upload upload = readUpload(*game, request, "\xff\xd8\xff");
    const std::vector<int> numbers = game->picturesOf(upload.playerId);
    const bool isNext = request.get_param_value("img") == std::to_string(numbers.front());
    response.status = upload.status || isNext ? upload.status : 400;
    if (response.status) return;
    const bool isBig = request.get_param_value("size") == "b";
    const fs::path pictures = folder / "avatar" / upload.playerId / (isBig ? "b" : "s");
    fs::create_directories(pictures);
    const auto isKept = [&](const fs::path& path) {
        return std::any_of(numbers.begin(), numbers.end(),
                           [&](int number) { return path.stem() == std::to_string(number); });
    };
    for (const fs::path& old : filesOf(pictures))
        if (!isKept(old)) fs::remove(old);
    response.status =
        writeWhole(pictures / (std::to_string(numbers.front()) + ".jpg"), upload.file) ? 200 : 500;
    if (isBig && response.status == 200)
        game->addPicture(upload.playerId, std::atoi(request.get_param_value("site").c_str()));
}

// "?playerId=…"; answers with the sound's address. Each player's newest ones are kept.
void LocalServer::Running::takeVoice(const httplib::Request& request, httplib::Response& response) {
    constexpr size_t kept = 30;
    const Upload upload = readUpload(*game, request, "RIFF");
    response.status = upload.status;
    if (response.status) return;
    const std::string name =
        fmt::format("avatar/{}/voice/{:x}.wav", upload.playerId, std::hash<std::string_view>()(upload.file));
    const fs::path sounds = (folder / name).parent_path();
    fs::create_directories(sounds);
    const std::vector<fs::path> old = filesOf(sounds);
    for (size_t i = 0; i + kept <= old.size(); ++i) fs::remove(old[i]);
    response.status = writeWhole(folder / name, upload.file) ? 200 : 500;
    response.set_content(address + "/" + name, "text/plain");
}
