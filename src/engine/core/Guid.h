#pragma once

#include <string>

namespace engine {

// Returns a random GUID, such as "3f2b8c1e-9d4a-4e07-b5c6-0a1f7e2d9b38".
std::string NewGuid();

}  // namespace engine
