/*
 * Each click replaces the stored time, so a third quick click counts as double again unless Forget
 * is called before it.
 */
#include "ui/widgets/ClickTime.h"

#include <utility>

#include "engine/core/Time.h"
#include "ui/GameUI.h"

bool ClickTime::TakeClick() {
    const float now = engine::Time::HandNow();
    const std::optional<float> before = std::exchange(m_Seconds, now);
    return before && now - *before < GameUI::DOUBLE_CLICK_THRESHOLD_SECONDS;
}
