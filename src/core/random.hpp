#pragma once

#include <cstdint>
#include <optional>
#include <random>

// The source of chance, passed to every rule that needs one. Seeded by the system unless a test gives a seed.
class Random {
public:
    Random() : Random(nextSeed()) {}
    explicit Random(std::uint64_t seed) : engine(seed) {}

    // A whole number from first to last, both included.
    int between(int first, int last) { return std::uniform_int_distribution(first, last)(engine); }
    // From 0 up to, never reaching, 1.
    double unit() { return double(engine() >> 11) * 0x1p-53; }

    // From now on every source follows from this one, so that a whole game can be repeated.
    static void repeat(std::uint64_t seed) { seeds.emplace(seed); }

private:
    static std::uint64_t nextSeed() {
        if (seeds) return (*seeds)();
        return std::random_device{}() | std::uint64_t(std::random_device{}()) << 32;
    }

    static inline std::optional<std::mt19937_64> seeds;
    std::mt19937_64 engine;
};
