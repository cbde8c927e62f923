/*
 * Registers the one shared instance of the interface and implements the static helpers that other
 * code uses without holding an object. Created has to run before RoundToNearestGridSquare, and so
 * before anything snaps to a visible grid, because the spacing is read from the instance without a
 * check.
 */
#include "ui/build/GameUI.h"

#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/platform/Screen.h"
#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "foundation/utils/UtilsFonts.h"
#include "foundation/utils/UtilsNumbers.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/popups/Panel_PopUpInputField.h"
#include "ui/popups/Panel_PopUpMessage.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"
#include "ui/popups/Panel_PopUpWarning.h"

void GameUI::Created() {
    m_Instance = this;
    m_RectTransform = Object().Get<engine::Canvas>();
}

void GameUI::SetAndEnableText(engine::Label& gameFontText, engine::Label* systemFontText,
                              const std::string& rawText) {
    gameFontText.SetText(rawText);
    const bool needsTwin = systemFontText && Utils::StringNeedsSystemFont(rawText);
    gameFontText.Object().SetActive(!needsTwin);
    if (!systemFontText) return;
    systemFontText->SetText(rawText);
    systemFontText->Object().SetActive(needsTwin);
}

void GameUI::SetPointerMode(PointerMode mode) {
    // Relies on MOVE and ERASE being the first and last valid values. INVALID, which is 0, is
    // logged and leaves the current mode as it was.
    if (mode < PointerMode::MOVE || mode > PointerMode::ERASE)
        return engine::LogError("Unsupported pointer mode " + engine::NameOf(mode));
    m_PointerMode = mode;
}

float GameUI::RoundToNearestGridSquare(float value) {
    return Utils::RoundToNearestMultipleOf(value, m_Instance->m_GridSpacing);
}

engine::Vector3 GameUI::SnapPosToGrid(engine::Vector3 worldPos) {
    // A hidden parent of the grid is enough to turn snapping off. With a spacing of 0.25, an x of
    // 1.3 becomes 1.25.
    if (!m_Grid || !m_Grid->IsActiveInTree()) return worldPos;
    return {RoundToNearestGridSquare(worldPos.x), RoundToNearestGridSquare(worldPos.y), worldPos.z};
}

bool GameUI::IsPointerOverGameObject() {
    return engine::IsPointerOverInterface();
}

void GameUI::ForceToolTipToTopCenter(ToolTip& toolTip) {
    constexpr float BelowTop = 80.0f;
    const engine::Vector2 screen = engine::Screen::Size();
    // The distance from the top grows with the width of the screen: 80 pixels at Canvas::Width,
    // 160 at twice that.
    toolTip.GetTransform().SetPosition(
        {screen.x / 2.0f, screen.y - BelowTop * screen.x / engine::Canvas::Width});
}
