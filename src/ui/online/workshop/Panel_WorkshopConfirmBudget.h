#pragma once

#include "ui/menus/MenuWindow.h"

class SandboxInputField;
namespace engine {
class Label;
}

// Asks for a budget when a level without one is published. The budget can't be lower than the cost of the
// author's own bridge.
class Panel_WorkshopConfirmBudget : public MenuWindow {
    FIELDS(Panel_WorkshopConfirmBudget)
    engine::Ref<engine::Label> m_CurrentCost;
    engine::Ref<SandboxInputField> m_CashBudgetInputField;
    engine::Ref<engine::Button> m_OKButton, m_CancelButton;

    void Open();
    void SaveAndClose();  // then continues publishing the level
    void Cancel();
    static void SetSuggestedBudget();
    void RefreshProperties() const;

    void Created() override;
    void Update() override;

  private:
    void Close();
    void RaiseBudgetToCost() const;
    void RefreshText() const;
    void RefreshInputFields() const;

    int m_OriginalBudget = 0;
};
