/*
 * Suggests a cash budget based on what the bridge costs, lets the player change it and then goes
 * on to submit the level. The dialog works directly on Budget::m_CashBudget, so Open keeps the
 * previous value for Cancel to put back. In every frame, and once more when saving, a budget below
 * the rounded bridge cost is raised to that cost.
 */
#include "ui/online/workshop/Panel_WorkshopConfirmBudget.h"

#include <algorithm>
#include <cmath>

#include "bridge/Budget.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "online/workshop/WorkshopSubmit.h"
#include "ui/GameUI.h"
#include "ui/menus/MenuKeys.h"
#include "ui/online/workshop/Panel_WorkshopSubmit.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_WorkshopConfirmBudget, MenuWindow, m_CurrentCost, m_CashBudgetInputField, m_OKButton,
                  m_CancelButton)

void Panel_WorkshopConfirmBudget::Created() {
    ConnectEntry(*m_OKButton, &Panel_WorkshopConfirmBudget::SaveAndClose);
    ConnectEntry(*m_CancelButton, &Panel_WorkshopConfirmBudget::Cancel);
}

void Panel_WorkshopConfirmBudget::Update() {
    if (MenuKeys::Cancels() && ReadsKeys()) Cancel();
    RaiseBudgetToCost();
}

void Panel_WorkshopConfirmBudget::Open() {
    FadeIn();
    m_OriginalBudget = Budget::m_CashBudget;
    SetSuggestedBudget();
    RefreshProperties();
    InterfaceAudio::Play("ui_menubar_gen_on");
}

// Close has to come first, because it applies a number that is still being typed. That number is
// then raised to the cost if needed, and the level is saved with the final budget before Submit
// runs.
void Panel_WorkshopConfirmBudget::SaveAndClose() {
    Close();
    RaiseBudgetToCost();
    WorkshopSubmit::SaveLevelIfNamed();
    GameUI::m_Instance->m_WorkshopSubmit->Submit();
}

void Panel_WorkshopConfirmBudget::Cancel() {
    Close();
    // Written after Close, since removing the focus there could otherwise overwrite the restored
    // budget with a half-typed one.
    Budget::m_CashBudget = m_OriginalBudget;
}

// Removing the focus applies a number that is still being typed. Otherwise that would happen only when the
// window has faded out.
void Panel_WorkshopConfirmBudget::Close() {
    engine::SetFocus(nullptr);
    InterfaceAudio::Play("ui_menubar_gen_off");
    FadeOut();
}

// Suggests one and a half times what the author's bridge costs, rounded up to whole thousands.
void Panel_WorkshopConfirmBudget::SetSuggestedBudget() {
    // A cost of 12,300 gives 18,450, so 18.45 thousands are rounded up to 19 and the suggestion is
    // 19,000. A cost of 0 suggests 0.
    const float suggestion = std::ceil(Budget::m_BridgeCost * 1.5f / 1000.0f) * 1000.0f;
    Budget::m_CashBudget = std::min(engine::RoundToInt(suggestion), Budget::UNLIMITED_CASH_BUDGET);
}

void Panel_WorkshopConfirmBudget::RaiseBudgetToCost() const {
    const int cost = engine::RoundToInt(Budget::m_BridgeCost);
    // The text field is rewritten only when the budget was too low, so this check can run in every
    // frame without disturbing the typing.
    if (Budget::m_CashBudget >= cost) return;
    Budget::m_CashBudget = cost;
    RefreshInputFields();
}

void Panel_WorkshopConfirmBudget::RefreshProperties() const {
    RefreshText();
    RefreshInputFields();
}

void Panel_WorkshopConfirmBudget::RefreshText() const {
    const std::string cost = Utils::FormatCash(engine::RoundToInt(Budget::m_BridgeCost));
    m_CurrentCost->SetText(Localize::Get("UI_WORKSHOP_BUDGET_COST_COLON", cost));
    m_CurrentCost->m_Color = GameUI::m_Instance->m_YellowTextColor;
}

void Panel_WorkshopConfirmBudget::RefreshInputFields() const {
    m_CashBudgetInputField->m_InputField->SetText(Utils::FormatCash(Budget::m_CashBudget));
}
