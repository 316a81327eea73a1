#pragma once

#include <string>
#include <typeinfo>

// "DialogAsk": what the code calls a class. Open screens are found by it.
std::string className(const std::type_info& type);
