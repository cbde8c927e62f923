#pragma once

#include <string>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

// Log lines about the phone's game services. They share a prefix, so that they are easy to find in a device's
// log.
namespace PlatformLog {

inline void Write(const std::string& text) {
    engine::LogInfo("ANDROID>>>" + text);
}

// SecondsSince and Now return seconds of game time, as text.
inline std::string SecondsSince(float start) {
    return engine::Json(engine::Time::Now() - start).ToText();
}
inline std::string Now() {
    return SecondsSince(0.0f);
}

}  // namespace PlatformLog
