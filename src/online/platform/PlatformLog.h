#pragma once

#include <string>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

// Lines about the phone's services begin alike, so that they can be picked out of a device's log.
namespace PlatformLog {

inline void Write(const std::string& text) {
    engine::LogInfo("ANDROID>>>" + text);
}

// Game time, as text.
inline std::string SecondsSince(float start) {
    return engine::Json(engine::Time::Now() - start).ToText();
}
inline std::string Now() {
    return SecondsSince(0.0f);
}

}  // namespace PlatformLog
