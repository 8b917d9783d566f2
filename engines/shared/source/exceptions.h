#pragma once
#include <exception>

/* What the innermost `catch (...)` clause that is running has caught. */
const std::exception &caught_exception();
