#include "app/console.hpp"

#include <poll.h>
#include <unistd.h>

#include "core/log.hpp"
#include "core/string_utils.hpp"
#include "login/base_login.hpp"
#include "net/cmd/practice.hpp"
#include "shell/game_scene.hpp"

Console::Console(Change change) : change(std::move(change)) {
    engine().loop.addSource([this] { readLines(); }, *this);
}

void Console::readLines() {
    pollfd input{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
    while (!ended && poll(&input, 1, 0) > 0) {
        char letters[1024];
        const ssize_t count = read(STDIN_FILENO, letters, sizeof letters);
        ended = count <= 0;
        if (count > 0) typed.append(letters, size_t(count));
    }
    GameScene* scene = gameScene();
    if (!scene || dynamic_cast<BaseLogin*>(scene) || engine().director.isFading()) return;
    for (size_t end = typed.find('\n'); end != std::string::npos; end = typed.find('\n')) {
        const std::string line = StringUtils::trim(typed.substr(0, end));
        typed.erase(0, end + 1);
        if (!line.empty()) run(scene->session, line);
    }
}

void Console::run(Session& session, const std::string& line) {
    if (line.starts_with("open ")) {
        if (!session.panels.openByHand(StringUtils::trim(line.substr(5))))
            Log::warn("there is no screen called that; see src/app/screens.cpp");
        return;
    }
    if (!change) return Log::warn("this world is not your own");
    if (const std::string problem = change(session.model.identity.playerId, line); !problem.empty())
        return Log::warn("{}", problem);
    // Its reply brings the changes.
    session.net.sendMessage(Cmd::EXERCISE_SYS, {.unlock = true}, session);
}
