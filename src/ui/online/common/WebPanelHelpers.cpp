/*
 * Holds small helpers for copying text, testing the pointer, recognising the player's own entries
 * and warning of failed downloads.
 */
#include "ui/online/common/WebPanelHelpers.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "input/GameInput.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

void CopyWithSound(const std::string& text) {
    GameUI::CopyToClipboard(text);
    InterfaceAudio::Play("ui_menubar_gen_on");
}

bool IsPointerOverLetters(const engine::Label& line) {
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    // The text's rectangle is in local coordinates, so the pointer is converted before its x is
    // compared with the right end of the letters.
    return line.GetElement().Contains(pointer) &&
           line.GetElement().PixelsToLocal(pointer).x <= line.TextRect().Max().x;
}

bool IsLocalPlayer(const ResponseData::User& owner) {
    // Without the first test, an owner without an ID would match a local ID that is empty too.
    return !owner.id.empty() && owner.id == Workshop::GetLocalPlayerId();
}

void WarnOfFailedLevelDownload() {
    PopUpWarning::DisplayAndLog(Localize::Get(
        GameManager::IsOffline() ? "WARN_WORKSHOP_DOWNLOAD_NETWORK_ERROR" : "WARN_WORKSHOP_DOWNLOAD_FAIL"));
}
