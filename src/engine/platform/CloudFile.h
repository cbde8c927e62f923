#pragma once

#include <cstdint>
#include <string>

namespace engine {

// The result of a call to the phone's cloud.
enum class CloudStatus : int {
    Success = 1,
    TimeoutError = -1,
    InternalError = -2,
    AuthenticationError = -3,
    BadInputError = -4,
};

std::string NameOf(CloudStatus status);

// A saved game of the player in the phone's cloud; see SavedGames.
struct CloudFile {
    std::string filename;
    std::string description;
    int64_t lastModifiedTicks = 0;  // 100 ns ticks since the start of year 1, in UTC
    bool isOpen = false;
};

}  // namespace engine
