#pragma once

#include <memory>

// Who asked for a callback. Timers, events, replies and downloads name their owner and fall silent with it,
// so nobody cleans up by hand and no callback finds a dead object.
class Owner {
public:
    Owner() = default;
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;

protected:
    ~Owner() = default;

private:
    friend class Life;
    mutable std::shared_ptr<char> token;  // made when first asked for: most nodes never own a callback
};

// Tells whether an owner still exists. One made without an owner lasts for ever.
class Life {
public:
    Life() = default;
    Life(const Owner& owner) : owned(true) {
        if (!owner.token) owner.token = std::make_shared<char>();
        token = owner.token;
    }

    bool ended() const { return owned && token.expired(); }

private:
    std::weak_ptr<char> token;
    bool owned = false;
};
