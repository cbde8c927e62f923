#pragma once

#include <string>
#include <system_error>

namespace engine {

// Whether something that was done to a file has worked, and if not, why. Converts to true if it has.
struct FileResult {
    int error = 0;  // a value of <cerrno>, or 0 if it has worked

    bool operator==(const FileResult&) const = default;
    operator bool() const { return error == 0; }
    std::string ErrorMessage() const { return std::generic_category().message(error); }  // in English
};

}  // namespace engine
