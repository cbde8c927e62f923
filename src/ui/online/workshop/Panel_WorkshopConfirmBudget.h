#pragma once

#include "ui/menus/MenuWindow.h"

class SandboxInputField;
namespace engine {
class Label;
}

// Asks for the budget of a level that is about to be shared without one. It can't be less than what the
// author's own bridge costs.
class Panel_WorkshopConfirmBudget : public MenuWindow {
    FIELDS(Panel_WorkshopConfirmBudget)
    engine::Ref<engine::Label> m_CurrentCost;
    engine::Ref<SandboxInputField> m_CashBudgetInputField;
    engine::Ref<engine::Button> m_OKButton, m_CancelButton;

    void Open();
    void SaveAndClose();  // and on with the submission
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
