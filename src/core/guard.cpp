#include "core/guard.hpp"

#include <exception>

#include "core/class_name.hpp"
#include "core/log.hpp"

void reportException(const std::type_info& callback) {
    try {
        throw;
    } catch (const std::exception& error) {
        Log::warnOnce("exception in {}: {}", className(callback), error.what());
    } catch (...) {
        Log::warnOnce("exception in {}", className(callback));
    }
}
