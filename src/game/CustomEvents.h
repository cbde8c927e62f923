#pragma once

#include <string>
#include <string_view>

#include "engine/core/Json.h"

// Statistics about the levels that are played, as JSON records for m_Sink. The game itself sets no sink, so
// nothing is stored or sent.
class CustomEvents {
  public:
    static inline void (*m_Sink)(std::string_view name, const engine::Json& record) = nullptr;

    static void SendLevelSimulated(const std::string& levelName);
    static void SendLevelPassed(const std::string& levelName, int budget, int numSecondsToSolve,
                                bool underBudget, bool noBreaks);
    static void SendLevelFailed(const std::string& levelName, int numSecondsToFail);
    static void SendLevelHang(const std::string& levelName, int numSecondsToHang);
    static void SendWorkShopLevelSimulated(const std::string& levelName);
    static void SendWorkShopLevelPassed(const std::string& levelName, int budget, int numSecondsToSolve,
                                        bool underBudget, bool noBreaks);
    static void SendCustomEvent(std::string_view name, const engine::Json& record);
};
