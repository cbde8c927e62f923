/*
 * Moves buttons between the bar and a tray, as the device and the canvas width ask for it, and
 * opens and closes that tray. LateUpdate compares the wanted form with the present one and calls
 * Take when they differ. Take first brings back what m_Moved lists, then moves the buttons of the
 * new form and enters their actions in Bindings::m_InTray.
 */
#include "ui/build/bars/MoreTray.h"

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

FIELDS_OF(MoreTray, m_MoreButton, m_Tray, m_Rare, m_StayIfWide)

using engine::SceneObject;

namespace {

// In the tray, there is room for each button's name below its icon.
void ShowNames(const SceneObject& buttons, bool shown) {
    // Includes inactive buttons, so that one that is hidden now has the right look when it is
    // shown later.
    for (const ToolTipText* button : buttons.GetAllBelow<ToolTipText>(engine::InactiveToo)) {
        const SceneObject& object = button->Object();
        object.FindChild("Caption")->SetActive(shown);
        object.FindChild("Icon")->Get<engine::Element>()->SetPosition({0.0f, shown ? 10.0f : 0.0f});
        object.Get<engine::Element>()->SetSize({shown ? 88.0f : 44.0f, 44.0f});
    }
}

}  // namespace

void MoreTray::Created() {
    Connect(*m_MoreButton, this, &MoreTray::OnMore);
}

void MoreTray::LateUpdate() {
    if (const Form wanted = WantedForm(); wanted != m_Form) Take(wanted);
    const size_t numWindows = ActivePanels::m_Panels.size();
    // Only a rising count closes the tray: going from 1 window to 2 does, going from 2 to 1
    // doesn't.
    const bool hasWindowOpened = numWindows > std::exchange(m_NumWindows, numWindows);
    // Panel_PointOfView opens in the same place.
    const bool givesWay = hasWindowOpened || IsShown(*GameUI::m_Instance->m_PointOfView) ||
                          IsPressedBeside(*m_Tray->Get<engine::Element>(), *m_MoreButton);
    if (m_Tray->IsActive() && givesWay) m_Tray->SetActive(false);
}

void MoreTray::Disabled() {
    m_Tray->SetActive(false);
}

void MoreTray::OnMore() {
    m_Tray->SetActive(!m_Tray->IsActive());
    if (m_Tray->IsActive()) {
        // These open in the same place.
        GameUI::CloseSandboxDropdownPanels();
        GameUI::m_Instance->m_LevelInfo->Close();
        GameUI::m_Instance->m_LevelInfoWorkshop->Close();
        // During a run, the views themselves are in the tray.
        const Panel_TopBar& bar = *GameUI::m_Instance->m_TopBar;
        SetShown(*bar.m_PointOfViewButton, !IsShown(*bar.m_CenterView));
    }
    InterfaceAudio::PlayMenuBarToggle(m_Tray->IsActive());
}

MoreTray::Form MoreTray::WantedForm() const {
    if (!engine::Device::IsPhone()) return Form::Full;
    const engine::Canvas* canvas = m_MoreButton->GetElement().GetCanvas();
    // Without a canvas, the phone counts as narrow, which moves all of m_Rare.
    return canvas && canvas->Size().x >= engine::Canvas::UsualWidth ? Form::Wide : Form::Narrow;
}

void MoreTray::Take(Form form) {
    m_Form = form;
    // Goes backwards, because each place was noted after the earlier buttons had left. If A and B
    // leave the row A, B, C, both note place 0. Bringing back B and then A restores the row; the
    // other order would give B, A, C.
    for (const Moved& moved : m_Moved | std::views::reverse) {
        ShowNames(*moved.object, false);
        moved.object->SetParent(moved.home, SceneObject::KeepPose::InParent);
        moved.object->SetPlaceAmongSiblings(moved.place);
    }
    m_Moved.clear();
    Bindings::m_InTray.clear();
    SetShown(*m_MoreButton, form != Form::Full);
    // OnMore may have hidden this button, so each change of form starts with it shown.
    SetShown(*GameUI::m_Instance->m_TopBar->m_PointOfViewButton, true);
    if (form == Form::Full) return m_Tray->SetActive(false);
    for (SceneObject* object : m_Rare) {
        const auto isIt = [&](const SceneObject* other) { return other == object; };
        if (form == Form::Wide && std::ranges::any_of(m_StayIfWide, isIt)) continue;
        // Parent and place must be noted before SetParent changes them.
        m_Moved.push_back({object, object->Parent(), object->PlaceAmongSiblings()});
        object->SetParent(m_Tray, SceneObject::KeepPose::InParent);
        ShowNames(*object, true);
        for (const ToolTipText* button : object->GetAllBelow<ToolTipText>(engine::InactiveToo))
            if (button->m_BindingType != BindingType::NONE)
                Bindings::m_InTray.push_back(button->m_BindingType);
    }
}
