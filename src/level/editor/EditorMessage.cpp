/*
 * Localizes a text key together with its parameter and hands the result to ScreenMessage, which
 * keeps the state between calls; nothing is stored here.
 */
#include "level/editor/EditorMessage.h"

#include "foundation/Localize.h"
#include "view/ScreenMessage.h"

void EditorMessage::Show(std::string_view textKey, std::string_view parameter) {
    constexpr float Seconds = 6.0f;  // enough to read it
    ScreenMessage::ShowForStep(ScreenMessageLocation::TOP_CENTER, Localize::Get(textKey, parameter), Seconds);
}

bool EditorMessage::IsShown() {
    return ScreenMessage::m_TopCenter->IsShowingMessage();
}

void EditorMessage::Renew() {
    ScreenMessage::BeginStep();
}
