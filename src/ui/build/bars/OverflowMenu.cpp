/*
 * Adapts the top bar to the screen: on a phone, it hangs the buttons of m_OverflowButtons into a
 * tray that the player opens with m_MoreButton. LateUpdate checks the form in each frame, and
 * ApplyForm runs only when it changes. Each change starts from the full bar, restored with the
 * help of m_Moved, so no form needs to know the one before it. Bindings::m_InOverflowMenu is
 * filled anew along with it.
 */
#include "ui/build/bars/OverflowMenu.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "input/Bindings.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "ui/menus/ActivePanels.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(OverflowMenu, m_MoreButton, m_Tray, m_OverflowButtons, m_WideBarButtons)

using engine::SceneObject;

namespace {

// In the tray, there is room for each button's name below its icon.
void ShowCaptions(const SceneObject& buttons, bool shown) {
    for (const ToolTipText* button : buttons.GetAllBelow<ToolTipText>(engine::InactiveToo)) {
        const SceneObject& object = button->Object();
        object.FindChild("Caption")->SetActive(shown);
        object.FindChild("Icon")->Get<engine::Element>()->SetPosition({0.0f, shown ? 10.0f : 0.0f});
        // A button with a caption is twice as wide, 88 instead of 44, and equally high.
        object.Get<engine::Element>()->SetSize({shown ? 88.0f : 44.0f, 44.0f});
    }
}

}  // namespace

void OverflowMenu::Created() {
    Connect(*m_MoreButton, this, &OverflowMenu::OnMore);
}

void OverflowMenu::LateUpdate() {
    // Comes before the tray is looked at below, since a change to the full form closes it.
    if (const Form wanted = WantedForm(); wanted != m_Form) ApplyForm(wanted);
    const size_t numWindows = ActivePanels::m_Panels.size();
    // std::exchange stores the new count and returns that of the last frame, so one opened window
    // closes the tray once and not in every later frame.
    const bool hasWindowOpened = numWindows > std::exchange(m_NumWindows, numWindows);
    // Panel_PointOfView opens in the same place.
    const bool mustClose = hasWindowOpened || IsShown(*GameUI::m_Instance->m_PointOfView) ||
                           IsPressedOutside(*m_Tray->Get<engine::Element>(), *m_MoreButton);
    if (m_Tray->IsActive() && mustClose) m_Tray->SetActive(false);
}

void OverflowMenu::Disabled() {
    // Otherwise the tray would still be open when the component is enabled again.
    m_Tray->SetActive(false);
}

void OverflowMenu::OnMore() {
    m_Tray->SetActive(!m_Tray->IsActive());
    if (m_Tray->IsActive()) {
        // These open in the same place.
        GameUI::CloseSandboxDropdownPanels();
        GameUI::m_Instance->m_LevelInfo->Close();
        GameUI::m_Instance->m_LevelInfoWorkshop->Close();
        // During a run, the views themselves are in the tray.
        const Panel_TopBar& bar = *GameUI::m_Instance->m_TopBar;
        // Decided at each opening, since a run may have begun or ended since the last one.
        SetShown(*bar.m_PointOfViewButton, !IsShown(*bar.m_CenterView));
    }
    InterfaceAudio::PlayMenuBarToggle(m_Tray->IsActive());
}

OverflowMenu::Form OverflowMenu::WantedForm() const {
    if (!engine::Device::IsPhone()) return Form::Full;
    const engine::Canvas* canvas = m_MoreButton->GetElement().GetCanvas();
    return canvas && canvas->Size().x >= engine::Canvas::DefaultWidth ? Form::Wide : Form::Narrow;
}

void OverflowMenu::ApplyForm(Form form) {
    m_Form = form;
    // The last button moved returns first. Each index is valid only for the row as it was when
    // that button left, with the earlier ones already gone.
    for (const Moved& moved : m_Moved | std::views::reverse) {
        ShowCaptions(*moved.object, false);
        moved.object->SetParent(moved.parent, SceneObject::KeepPose::InParent);
        moved.object->SetSiblingIndex(moved.siblingIndex);
    }
    m_Moved.clear();
    Bindings::m_InOverflowMenu.clear();
    SetShown(*m_MoreButton, form != Form::Full);
    SetShown(*GameUI::m_Instance->m_TopBar->m_PointOfViewButton, true);
    // On a desktop, all buttons are back in the bar by now, and m_Moved and the list in Bindings
    // stay empty.
    if (form == Form::Full) return m_Tray->SetActive(false);
    for (SceneObject* object : m_OverflowButtons) {
        const auto isSame = [&](const SceneObject* other) { return other == object; };
        // A button that stays in the wide bar is not entered in m_Moved, so the next change leaves
        // it alone.
        if (form == Form::Wide && std::ranges::any_of(m_WideBarButtons, isSame)) continue;
        m_Moved.push_back({object, object->Parent(), object->SiblingIndex()});
        object->SetParent(m_Tray, SceneObject::KeepPose::InParent);
        ShowCaptions(*object, true);
        for (const ToolTipText* button : object->GetAllBelow<ToolTipText>(engine::InactiveToo))
            if (button->m_BindingType != BindingType::NONE)
                Bindings::m_InOverflowMenu.push_back(button->m_BindingType);
    }
}
