/*
 * Passes each button on to BridgeSelectionSet and plays the matching sound. Update follows the
 * selection by polling, so the handlers refresh neither the cost nor the buttons themselves.
 */
#include "ui/build/bars/Panel_Selection.h"

#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/utils/UtilsFormat.h"
#include "progress/CampaignTutorial.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_Selection, m_Delete, m_Copy, m_Cut, m_Close, m_Cost)

void Panel_Selection::Created() {
    Connect(*m_Delete, this, &Panel_Selection::OnDelete);
    Connect(*m_Copy, this, &Panel_Selection::OnCopy);
    Connect(*m_Cut, this, &Panel_Selection::OnCut);
    Connect(*m_Close, this, &Panel_Selection::OnClose);
}

void Panel_Selection::Enabled() {
    engine::IgnoreSecondClickOn(Object());
    GameUI::m_Instance->m_BottomBar->DisableAllMobileToolTips();  // the tools' hints appear in the same place
    UpdateCost();
}

void Panel_Selection::Update() {
    // Copy and Cut share one condition: they are off for a selection of nothing but joints and
    // during a tutorial. Delete and Close aren't restricted here.
    const bool canCopy = !BridgeSelectionSet::OnlyContainsJoints() && !CampaignTutorial::IsRunning();
    m_Copy->m_IsInteractable = m_Cut->m_IsInteractable = canCopy;
    UpdateCost();
}

void Panel_Selection::UpdateCost() {
    // Rounded to a whole number first: a cost of 1249.6 is shown as 1250.
    m_Cost->SetText(Utils::FormatCash(engine::RoundToInt(BridgeSelectionSet::GetCost())));
}

void Panel_Selection::OnDelete() {
    BridgeSelectionSet::DeleteSelectionSet();
    // Comes after the deletion, so that the flush includes what the deletion has recorded.
    BridgeActions::FlushRecording();
    InterfaceAudio::Play("ui_build_delete");
}

void Panel_Selection::OnCopy() {
    // The copy has to be taken first, because CancelSelection gives up the selection that it is
    // made from.
    BridgeSelectionSet::CopySelectionSet();
    BridgeSelectionSet::CancelSelection();
    BridgeTrace::TurnOffTracing();
    InterfaceAudio::Play("ui_build_copy");
}

void Panel_Selection::OnCut() {
    BridgeSelectionSet::CutSelectionSet();
    BridgeTrace::TurnOffTracing();
    InterfaceAudio::Play("ui_build_cut");
}

void Panel_Selection::OnClose() {
    BridgeSelectionSet::CancelSelection();
    InterfaceAudio::Play("ui_window_close");
}
