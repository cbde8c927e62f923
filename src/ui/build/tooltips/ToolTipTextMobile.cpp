#include "ui/build/tooltips/ToolTipTextMobile.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "foundation/Localize.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/HoverToolTip.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/ScreenMessage.h"

FIELDS_OF(ToolTipTextMobile, m_LocalizationKey, m_ToolTip, m_SuppressDuringHydraulicController)

// The two buttons of a switch share one box. The second button is created when the first one has just been
// pressed and shows its text there, so don't hide that.
void ToolTipTextMobile::Created() {
    if (!m_ToolTip->IsLingering()) m_ToolTip->DisableImmediate();
    auto* button = Object().Get<engine::Button>();
    if (button && m_LocalizationKey != ToolTipLocalizationKey::TOOLTIP_MISSING)
        button->m_OnClick.Add(this, [this] { ShowTooltip(); });
}

void ToolTipTextMobile::ShowTooltip() {
    ShowTooltip(Localize::Get(KeyOf(m_LocalizationKey)));
}

void ToolTipTextMobile::ShowTooltip(const std::string& text) {
    constexpr float SecondsToRead = 3.0f;
    const GameUI& ui = *GameUI::m_Instance;
    if (m_SuppressDuringHydraulicController && ui.m_HydraulicsController->IsActiveAndEnabled()) return;
    const auto* button = Object().Get<engine::Button>();
    // On a phone's small picture, a box above the lower bar would cover the banks and their anchors.
    if (engine::Device::IsPhone() && !button)
        return ScreenMessage::Show(ScreenMessage::GetBuildModeLocation(),
                                   std::string(ToolTip::WithoutParenthesis(text)), SecondsToRead);
    if (!m_ToolTip->IsActiveAndEnabled()) {
        ui.m_BottomBar->DisableAllMobileToolTips();
        ui.m_TopBar->DisableAllMobileToolTips();
    }
    m_ToolTip->Enable();
    m_ToolTip->ResetNoInputTimer();
    m_ToolTip->Set(text);
    if (button) HoverToolTip::PlaceBeside(*m_ToolTip, button->GetElement());
    m_ToolTip->Disable();  // the box stays visible for a moment
}
