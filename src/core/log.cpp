#include "core/log.hpp"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <unordered_set>

// The local server logs from threads of its own.
static std::mutex mutex;
static std::function<void(std::string_view)> target;
static std::unordered_set<std::string> written;
static std::atomic<bool> detailed = false;

void Log::write(std::string_view text) {
    const std::lock_guard lock(mutex);
    if (target)
        target(text);
    else
        fmt::print(stderr, "{}\n", text);
}

void Log::writeOnce(const std::string& text) {
    {
        const std::lock_guard lock(mutex);
        if (!written.insert(text).second) return;
    }
    write(text);
}

void Log::redirect(std::function<void(std::string_view)> sink) {
    const std::lock_guard lock(mutex);
    target = std::move(sink);
    written.clear();
}

void Log::setDetailed(bool on) { detailed = on; }

bool Log::isDetailed() { return detailed; }
