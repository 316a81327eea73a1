#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <thread>

// A peer that does with each request what a test wants: `answer` gives all that is sent back, status line and
// headers included. Then it hangs up.
class RawServer {
public:
    using Answer = std::function<std::string(const std::string& path, const std::string& body)>;

    explicit RawServer(Answer answer) : answer(std::move(answer)) {
        sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof place;
        bind(listener, reinterpret_cast<sockaddr*>(&place), size);
        listen(listener, SOMAXCONN);
        getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size);
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        thread = std::thread([this] {
            for (int guest; (guest = accept(listener, nullptr, nullptr)) >= 0; close(guest)) serve(guest);
        });
    }
    ~RawServer() {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }

    std::string address;

private:
    void serve(int guest) const {
        std::string request;
        size_t end = 0, body = 0;
        char part[4096];
        do {
            const ssize_t size = recv(guest, part, sizeof part, 0);
            if (size <= 0) return;
            request.append(part, size_t(size));
            end = request.find("\r\n\r\n");
            const size_t length = request.find("Content-Length: ");
            body = length < end ? std::stoul(request.substr(length + 16)) : 0;
        } while (end == request.npos || request.size() < end + 4 + body);
        const size_t path = request.find(' ') + 1;
        const std::string text =
            answer(request.substr(path, request.find(' ', path) - path), request.substr(end + 4));
        send(guest, text.data(), text.size(), MSG_NOSIGNAL);
    }

    const Answer answer;
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::thread thread;
};
