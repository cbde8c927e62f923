#include "ui/build/tooltips/ToolTipTextMobile.h"

#include "engine/content/FieldValues.h"
#include "foundation/Localize.h"
#include "ui/build/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"

FIELDS_OF(ToolTipTextMobile, m_LocalizationKey, m_ToolTip, m_SuppressDuringHydraulicController)

void ToolTipTextMobile::Created() {
    m_ToolTip->DisableImmediate();
}

void ToolTipTextMobile::PointerDown(engine::PointerEvent&) {
    if (m_LocalizationKey != ToolTipLocalizationKey::TOOLTIP_MISSING) ShowTooltip();
}

void ToolTipTextMobile::ShowTooltip() {
    ShowTooltip(Localize::Get(KeyOf(m_LocalizationKey)));
}
