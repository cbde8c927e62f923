#pragma once

#include <string>

namespace engine {

// A random one in its usual 36 characters: "3f2b8c1e-9d4a-4e07-b5c6-0a1f7e2d9b38".
std::string NewGuid();

}  // namespace engine
