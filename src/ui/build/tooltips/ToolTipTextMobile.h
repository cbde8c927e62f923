#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "ui/build/tooltips/ToolTipLocalizationKey.h"

class ToolTip;

// Shows for a moment, in a box beside a button, what the button has just done. Only one such box is visible
// at a time.
class ToolTipTextMobile : public engine::Component {
    FIELDS(ToolTipTextMobile)
    // If set, a click on the button shows this text.
    ToolTipLocalizationKey m_LocalizationKey = ToolTipLocalizationKey::TOOLTIP_MISSING;
    engine::Ref<ToolTip> m_ToolTip;
    bool m_SuppressDuringHydraulicController = false;

    void ShowTooltip();
    void ShowTooltip(const std::string& text);

    void Created() override;
};
