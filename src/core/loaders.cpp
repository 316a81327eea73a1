#include "core/loaders.hpp"

#include <fmt/format.h>

#include <filesystem>

#include "core/log.hpp"
#include "core/package.hpp"

constexpr std::string_view downloadFolder = "download";

void AssetsLoader::createDownDir() const {
    std::error_code error;
    if (const auto folder = files.path(downloadFolder)) std::filesystem::create_directory(*folder, error);
}

void AssetsLoader::registLoadStatusFunc(StatusFunc newCallback, Life newLife) {
    callback = std::move(newCallback);
    life = std::move(newLife);
}

void AssetsLoader::report(Status status, double a, double b) {
    const StatusFunc called = callback;  // it may register another
    if (called && !life.ended()) called(status, a, b);
}

void AssetsLoader::downloadAndUncompress(const std::string& base, const std::string& package) {
    const bool plain = isSafeName(package) && package.find('/') == std::string::npos;
    const auto file = plain ? files.path(fmt::format("{}/{}", downloadFolder, package)) : std::nullopt;
    if (!file) {
        loop.answer([this] { report(failure, notCreated); }, life);
        return;
    }
    createDownDir();
    HttpRequest request{base + package};
    request.saveTo = *file;
    request.mostBytes = std::uint64_t(1) << 30;
    request.progress = [this](double done, double total) { report(progress, done, total); };
    http.send(
        std::move(request),
        [this, package](bool success, const std::string&) {
            if (!success) return report(failure, notFetched);
            report(unpacking);
            // Unpacking holds the program up: one frame shows the message first.
            loop.delayCall(
                Loop::frameTime, [this, package] { install(package); }, life);
        },
        life);
}

void AssetsLoader::install(const std::string& package) {
    const std::string name = fmt::format("{}/{}", downloadFolder, package);
    const auto result = installPackage(*files.path(name), files);
    files.deleteFile(name);
    if (result) return report(installed);
    Log::warn("package {}: {}", package, result.reason());
    report(failure, notUnpacked);
}

void CachedDownloads::load(const std::string& address, const std::string& folder, const std::string& file,
                           const std::string& name, std::uint64_t mostBytes, Callback callback, Life life) {
    const auto target = files.path(folder + "/" + file);
    if (!target) {
        loop.answer([callback = std::move(callback), name] { callback(false, name); }, std::move(life));
        return;
    }
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(*target).parent_path(), error);
    HttpRequest request{address};
    request.saveTo = *target;
    request.mostBytes = mostBytes;
    http.send(
        std::move(request),
        [callback = std::move(callback), name](bool success, const std::string&) { callback(success, name); },
        std::move(life));
}

void AvatarLoader::loadAvatar(const std::string& address, const std::string& size, const std::string& file,
                              Callback callback, Life life) {
    load(address, "avatar/" + size, file, file, 16 << 20, std::move(callback), std::move(life));
}

std::string VoiceLoader::fileName(const std::string& address) {
    std::uint64_t hash = 0xcbf29ce484222325;  // FNV-1a: the same name after every start
    for (const char c : address) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3;
    return fmt::format("{:016x}.ogg", hash);
}

bool VoiceLoader::isVoiceExist(const std::string& address) const {
    return files.isFileExists("voice/" + fileName(address));
}

void VoiceLoader::loadVoice(const std::string& address, Callback callback, Life life) {
    load(address, "voice", fileName(address), address, 1 << 20, std::move(callback), std::move(life));
}
