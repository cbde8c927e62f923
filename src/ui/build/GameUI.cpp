#include "ui/build/GameUI.h"

#include "engine/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/UtilsFonts.h"
#include "ui/menus/Panel_PopUpInputField.h"
#include "ui/menus/Panel_PopUpMessage.h"
#include "ui/menus/Panel_PopUpTwoChoices.h"
#include "ui/menus/Panel_PopUpWarning.h"

void GameUI::Created() {
    m_Instance = this;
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

FIELDS_OF(GameUI, m_PopUpMessage, m_PopUpTwoChoices, m_PopUpWarning, m_PopUpInputField,
          m_InputFieldSelectColor, m_TabDefaultColor, m_TabHoverColor, m_TabSelectedColor, m_YellowTextColor,
          m_GridSpacing)
