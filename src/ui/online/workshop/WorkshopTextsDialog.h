#pragma once

#include <string>

#include "ui/menus/MenuWindow.h"

namespace engine {
class TextField;
}  // namespace engine

// Base class of the dialogs in which the player writes a level's title and description.
class WorkshopTextsDialog : public MenuWindow {
    FIELDS(WorkshopTextsDialog)
    engine::Ref<engine::TextField> m_TitleInputField, m_DescriptionInputField;
    engine::Ref<engine::Button> m_CancelButton;

    virtual void Close() = 0;

    void Created() override;
    void Update() override;

  protected:
    void ShowTexts(const std::string& title, const std::string& description);
    std::string TrimmedTitle() const;
    std::string TrimmedDescription() const;
};
