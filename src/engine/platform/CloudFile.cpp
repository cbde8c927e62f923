/*
 * Turns a cloud status into readable text, falling back to its number.
 */
#include "engine/platform/CloudFile.h"

namespace engine {

std::string NameOf(CloudStatus status) {
    switch (status) {
        case CloudStatus::Success:
            return "Success";
        case CloudStatus::TimeoutError:
            return "TimeoutError";
        case CloudStatus::InternalError:
            return "InternalError";
        case CloudStatus::AuthenticationError:
            return "AuthenticationError";
        case CloudStatus::BadInputError:
            return "BadInputError";
    }
    // Reached by values outside the enum, which a cast from int can produce: 7 becomes "7".
    return std::to_string(static_cast<int>(status));
}

}  // namespace engine
