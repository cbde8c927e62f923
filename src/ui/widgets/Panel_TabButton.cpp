/*
 * Switches a tab between its selected, default and hover looks. Select and UnSelect change
 * background, frame, separator and text together and record the state in m_Selected, which the
 * pointer methods ask before they touch the background. The colors come from GameUI::m_Instance,
 * so that has to exist before any of these calls.
 */
#include "ui/widgets/Panel_TabButton.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "ui/GameUI.h"

FIELDS_OF(Panel_TabButton, m_Button, m_Background, m_Separator, m_Text, m_Selected)

void Panel_TabButton::Select() {
    // The frame is needed because a tab under the pointer has the same color as its window.
    constexpr float FrameWidth = 1.5f;
    m_Background->m_Color = GameUI::m_Instance->m_TabSelectedColor;
    m_Background->m_FrameWidth = FrameWidth;
    m_Separator->SetActive(false);
    m_Text->m_Color = GameUI::m_Instance->m_YellowTextColor;
    m_Selected = true;
}

void Panel_TabButton::UnSelect() {
    m_Background->m_Color = GameUI::m_Instance->m_TabDefaultColor;
    m_Background->m_FrameWidth = 0.0f;
    m_Separator->SetActive(true);
    m_Text->m_Color = engine::Color::White();
    m_Selected = false;
}

void Panel_TabButton::PointerEntered() {
    if (!m_Selected) m_Background->m_Color = GameUI::m_Instance->m_TabHoverColor;
}

void Panel_TabButton::PointerLeft() {
    // Without this test, a selected tab would lose its background color when the pointer leaves,
    // but keep its frame and yellow text.
    if (!m_Selected) m_Background->m_Color = GameUI::m_Instance->m_TabDefaultColor;
}
