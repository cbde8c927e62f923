#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "ui/build/tooltips/ToolTipLocalizationKey.h"

class ToolTip;

// Says for a moment what a button of the bars does, in a box of its own beside it. One shows at a time.
class ToolTipTextMobile : public engine::Component, public engine::PressListener {
    FIELDS(ToolTipTextMobile)
    // With a key, a press on the object shows its text.
    ToolTipLocalizationKey m_LocalizationKey = ToolTipLocalizationKey::TOOLTIP_MISSING;
    engine::Ref<ToolTip> m_ToolTip;
    bool m_SuppressDuringHydraulicController = false;

    void ShowTooltip();
    void ShowTooltip(const std::string& text);

    void Created() override;
    void PointerDown(engine::PointerEvent& event) override;
};
