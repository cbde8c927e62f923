#include "ui/sandbox/SandboxDropdownPanel.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Element.h"
#include "engine/ui/controls/Button.h"
#include "game/input/GameStateCommonInput.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(SandboxDropdownPanel, Window, m_CancelButton)

SandboxDropdownPanel::SandboxDropdownPanel() {
    m_Group = WindowGroup::EditorDropDown;
    m_BlocksKeys = WindowBlocksKeys::Never;
    m_LocksCamera = false;
}

void SandboxDropdownPanel::Created() {
    Connect(*m_CancelButton, this, &SandboxDropdownPanel::Close);
}

// The tray covers a part of the level. While an object is dragged out of it, the tray is transparent and the
// object can be dropped behind it. If that happens, the tray closes, so that it doesn't hide the new object.
void SandboxDropdownPanel::FadeWhileDragging() const {
    engine::CanvasGroup* group = Object().Get<engine::CanvasGroup>();
    if (!group) return;
    const bool wasDragging = !group->m_TakesHits;
    const bool isDragging = SandboxItems::m_NewUnPlacedItem && engine::Input::HasExceededTapRadius();
    group->m_Alpha = isDragging ? 0.15f : 1.0f;
    group->m_TakesHits = !isDragging;
    const bool hasPlaced = wasDragging && !isDragging && SandboxSelectionSet::GetSelectedItem();
    const engine::Rect bounds = Object().Get<engine::Element>()->PixelRect();
    if (hasPlaced && bounds.Contains(engine::Input::PointerPosition())) Object().SetActive(false);
}

void SandboxDropdownPanel::Update() {
    FadeWhileDragging();
    if (MenuKeys::Cancels() && !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) Close();
    const Panel_EventEditor& editor = *GameUI::m_Instance->m_EventEditor;
    const bool isCollapsing = editor.m_CollapsePanel->GetState() == PanelCollapseState::COLLAPSING;
    if (editor.IsActiveAndEnabled() && !isCollapsing && editor.Overlaps(*this)) Object().SetActive(false);
}

void SandboxDropdownPanel::Close() {
    InterfaceAudio::Play("ui_menubar_gen_off");
    Object().SetActive(false);
}
