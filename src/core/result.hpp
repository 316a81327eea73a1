#pragma once

#include <string>
#include <utility>
#include <variant>

// Why something could not be done, in words for the log.
struct Failure {
    std::string reason;
};

// A value or the reason why there is none. For files, network, layouts and tables: where failing is normal.
template <class Value>
class [[nodiscard]] Result {
public:
    Result(Value value) : content(std::move(value)) {}
    Result(Failure failure) : content(std::move(failure)) {}

    explicit operator bool() const { return content.index() == 0; }
    Value& operator*() { return std::get<0>(content); }
    const Value& operator*() const { return std::get<0>(content); }
    Value* operator->() { return &std::get<0>(content); }
    const Value* operator->() const { return &std::get<0>(content); }
    const std::string& reason() const { return std::get<1>(content).reason; }

private:
    std::variant<Value, Failure> content;
};

template <>
class [[nodiscard]] Result<void> {
public:
    Result() = default;
    Result(Failure failure) : failure(std::move(failure)), failed(true) {}

    explicit operator bool() const { return !failed; }
    const std::string& reason() const { return failure.reason; }

private:
    Failure failure;
    bool failed = false;
};
