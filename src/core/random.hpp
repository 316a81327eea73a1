#pragma once

#include <cstdint>
#include <random>

// The source of chance, passed to every rule that needs one. Seeded by the system unless a test gives a seed.
class Random {
public:
    Random() : Random(std::random_device{}() | std::uint64_t(std::random_device{}()) << 32) {}
    explicit Random(std::uint64_t seed) : engine(seed) {}

    // A whole number from first to last, both included.
    int between(int first, int last) { return std::uniform_int_distribution(first, last)(engine); }
    // From 0 up to, never reaching, 1.
    double unit() { return double(engine() >> 11) * 0x1p-53; }

private:
    std::mt19937_64 engine;
};
