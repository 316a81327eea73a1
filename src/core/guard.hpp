#pragma once

#include <functional>
#include <typeinfo>

// Logs the exception that is being handled, and the function that its callback was written in.
void reportException(const std::type_info& callback);

// Runs a callback. An exception ends nothing but that: it is reported, and the game goes on.
template <class... Args, class... Given>
void guarded(const std::function<void(Args...)>& callback, Given&&... given) {
    try {
        callback(std::forward<Given>(given)...);
    } catch (...) {
        reportException(callback.target_type());
    }
}
