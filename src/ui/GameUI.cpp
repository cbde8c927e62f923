/*
 * Connects the root of the interface with its panels, updates it in each frame and offers small
 * helpers for drop-downs, labels and the clipboard. Created stores the instance through which the
 * static Init starts the interface, so it has to run before Init.
 */
#include "ui/GameUI.h"

#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/DropDown.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsColors.h"
#include "foundation/utils/UtilsFonts.h"
#include "foundation/utils/UtilsNumbers.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "ui/build/bars/Panel_Selection.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"

void GameUI::Created() {
    GameUIBase::Created();
    m_Instance = this;
    // Screen messages use places that belong to the top bar, so m_TopBar has to be set before this
    // runs.
    ScreenMessage::m_TopLeft = m_TopBar->m_MessageTopLeft;
    ScreenMessage::m_TopCenter = m_TopBar->m_MessageTopCenter;
    m_RectTransform = Object().Get<engine::Canvas>();
    // The panels for a workshop item and for its update are also opened over the gallery. So they are
    // children of GameUI, and the panels that use them get a reference here.
    m_Workshop->m_WorkshopItemPanel = m_WorkshopItemPanel;
    m_WorkshopItemPanel->m_WorkshopUpdateItemPanel = m_WorkshopUpdateItemPanel;
}

void GameUI::Init() {
    m_Instance->StartManual();
}

void GameUI::Update() {
    if (!m_IsStarted) return;
    UpdateToolTip();
    // Runs before the panels below are switched, so a change to the selection shows in the same
    // frame. Cancel comes after Update, so no group selection goes on in a frame that ignores the
    // keyboard.
    GroupSelect::Update(GameInput::GetMousePosition());
    if (GameStateCommonInput::IgnoreKeyboardInput()) GroupSelect::Cancel();
    // Both panels follow their state in every frame. Showing or hiding them elsewhere lasts only
    // until the next Update.
    m_Selection->Object().SetActive(!BridgeSelectionSet::IsEmpty());
    m_Clipboard->Object().SetActive(ClipboardManager::ReadyToPaste());
    m_TopBar->UpdateManual();  // also while the bar is hidden
}

void GameUI::CreateGrid() {
    m_Grid = &engine::SceneObject::Copy(*Prefabs::Instance().m_Grid);
    m_Grid->KeepAcrossScenes();
}

// Null is allowed and does nothing.
void GameUI::CancelDropdownSelection(engine::DropDown* dropdown) {
    if (dropdown) dropdown->Close();
}

// An empty or unknown text leaves the selection as it is. The loop doesn't stop at a match, so
// among equal options the last one stays selected.
void GameUI::SetDropdownSelection(engine::DropDown& dropdown, const std::string& text) {
    if (text.empty()) return;
    for (size_t i = 0; i < dropdown.Options().size(); i++)
        if (dropdown.Options()[i] == text) dropdown.SetValue(static_cast<int>(i));
}

void GameUI::SetAndEnableText(engine::Label& gameFontText, engine::Label* systemFontText,
                              const std::string& rawText) {
    // Both labels get the text, but only one is active. Both states are set on each call, so a
    // label that is used again can switch back to the game's font. Without a systemFontText,
    // needsSystemFont is false and gameFontText stays visible.
    gameFontText.SetText(rawText);
    const bool needsSystemFont = systemFontText && Utils::StringNeedsSystemFont(rawText);
    gameFontText.Object().SetActive(!needsSystemFont);
    if (!systemFontText) return;
    systemFontText->SetText(rawText);
    systemFontText->Object().SetActive(needsSystemFont);
}

void GameUI::CopyToClipboard(const std::string& text) {
    engine::Window::SetClipboardText(text);
}
