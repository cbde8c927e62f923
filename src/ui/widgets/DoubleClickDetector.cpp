/*
 * Measures the real time between two calls. The first call, also after Reset, has nothing to
 * compare with and returns false.
 */
#include "ui/widgets/DoubleClickDetector.h"

#include <utility>

#include "engine/core/Time.h"
#include "ui/GameUI.h"

bool DoubleClickDetector::DetectDoubleClick() {
    const float now = engine::Time::RealNow();
    const std::optional<float> before = std::exchange(m_TimeOfLastClick, now);
    return before && now - *before < GameUI::DOUBLE_CLICK_THRESHOLD_SECONDS;
}
