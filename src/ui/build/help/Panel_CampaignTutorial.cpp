/*
 * Shows the tutorial's overlay and text for the current stage, and moves the signs that point at
 * buttons or at the level. Both public stage updates end in ShowStage, which records the stage,
 * switches the overlays and slides the text panel. LateUpdate hides and restores the text around a
 * run, then advances the clocks of the markers below this object; LaidOut turns such a clock into
 * a position. Pausing stops those clocks but not the changes of stage.
 */
#include "ui/build/help/Panel_CampaignTutorial.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameStateManager.h"
#include "foundation/scene/TweenPosition.h"
#include "foundation/utils/Utils.h"
#include "progress/CampaignTutorial.h"
#include "progress/tutorial/TutorialButtons.h"
#include "progress/tutorial/TutorialHints.h"
#include "ui/PanelHelpers.h"
#include "view/Cameras.h"

namespace {

// How far the sign has moved along an edge, from 0 to 1. It waits, moves, and rests at the end.
float GetDragFraction(float seconds) {
    // One cycle lasts 3.25 seconds. The clamp holds the fraction at 0 for the first 1.5 seconds
    // and at 1 for the last 0.75; 2 seconds in, it is (2 - 1.5) / 1 = 0.5 before easing.
    constexpr float Before = 1.5f, Drag = 1.0f, After = 0.75f;
    const float fraction = engine::Clamp01((std::fmod(seconds, Before + Drag + After) - Before) / Drag);
    return engine::Ease(engine::Easing::InOut, fraction);
}

}  // namespace

// The marker stands at m_WorldPoint, at the button that it names, or moves along the next edge to draw.
void TutorialMarker::LaidOut() {
    constexpr float BobSpeed = 4.0f;
    engine::Vector2 position = m_WorldPoint;
    float fraction = 0.0f;
    const TutorialHints* hints = m_ShowsNextEdge ? CampaignTutorial::Hints() : nullptr;
    if (hints && !hints->m_Edges.empty()) {
        const TutorialHints::GhostEdge& next = hints->m_Edges.front();
        // The edge's start is kept in m_WorldPoint, so a different start tells that the next edge
        // has changed. The clock then restarts, and the sign waits at the new start instead of
        // joining in mid-movement.
        if (!(std::exchange(m_WorldPoint, next.start) == next.start)) m_Seconds = 0.0f;
        fraction = GetDragFraction(m_Seconds);
        position = Lerp(next.start, next.end, fraction);
    }
    // Bobs only while the fraction is 0. The absolute value keeps the sign on one side of its rest
    // position, at most m_BobOffset away.
    m_Sign->SetPosition(m_RestPosition +
                        (fraction > 0.0f ? 0.0f : std::abs(std::sin(m_Seconds * BobSpeed))) * m_BobOffset);
    const engine::Button* button = TutorialButtons::Find(m_Button);
    SetShown(*m_Sign, !button || button->Object().IsActiveInTree());
    const engine::Vector2 pixels = button ? button->GetElement().PixelRect().Center()
                                          : Cameras::MainCamera()->WorldToScreen(position).XY();
    auto& element = *Object().Get<engine::Element>();
    element.SetPosition(element.ParentElement()->PixelsToLocal(pixels));
}

void Panel_CampaignTutorial::UpdateBasicActiveStageUI(int currentStage) {
    ShowStage(m_StageUIParentObjects, currentStage, "UI_TUTORIAL_DESC_STAGE{0}_MOBILE");
}

void Panel_CampaignTutorial::UpdateHydraulicsActiveStageUI(int currentStage) {
    ShowStage(m_StageUIParentObjectsHydro, currentStage, "UI_TUTORIAL_HYDRAULICS_DESC_STAGE{0}_MOBILE");
}

void Panel_CampaignTutorial::ShowStage(const Overlays& overlays, int stage, const std::string& key) {
    m_CurrentStage = stage;
    // Null for -1 or a stage past the end, which hides every overlay. Going through both lists
    // leaves no overlay behind when the other tutorial starts.
    const engine::SceneObject* shown =
        stage >= 0 && stage < std::ssize(overlays) ? overlays[stage].Get() : nullptr;
    for (const Overlays* list : {&m_StageUIParentObjects, &m_StageUIParentObjectsHydro})
        for (engine::SceneObject* overlay : *list)
            if (overlay) overlay->SetActive(overlay == shown);
    SlideBottomPanel(stage >= 0);
    if (stage >= 0) m_BottomPanelLocalize->SetKey(Utils::ReplaceAll(key, "{0}", std::to_string(stage)));
}

void Panel_CampaignTutorial::SlideBottomPanel(bool in) {
    // Without this check, each new stage would start the tween again. Its forward direction leads
    // out of view, hence PlayReverse to slide in.
    if (in == m_BottomPanelShowing) return;
    m_BottomPanelShowing = in;
    in ? m_BottomPanelTween->PlayReverse() : m_BottomPanelTween->Play();
}

void Panel_CampaignTutorial::LateUpdate() {
    const bool isWatching = GameStateManager::GetState() == GameState::SIM;
    // Stage 7 is the last one of the hydraulics tutorial: the rest of its run needs no text.
    if (CampaignTutorial::GetTutorialType() == TutorialType::Basic)
        UpdateBasic(isWatching);
    else if (m_CurrentStage == 7 && isWatching)
        UpdateHydraulicsActiveStageUI(-1);
    if (m_IsPaused) return;
    for (TutorialMarker* marker : Object().GetAllBelow<TutorialMarker>())
        marker->Advance(engine::Time::UnscaledFrameTime());
}

// Hides the text during a run, and shows it again afterwards. After the last stage's run, that asks a player
// who has stopped it to start it again.
void Panel_CampaignTutorial::UpdateBasic(bool isWatching) {
    constexpr int StagesThatStartRun[] = {4, 7, 17};
    // Hiding sets this panel's stage to -1, which isn't in the list, so it happens once per run.
    // CampaignTutorial has its own stage: after a run from stage 4, -1 differs from 4, or from 5
    // if it has moved on, and the text returns.
    if (isWatching && std::ranges::count(StagesThatStartRun, m_CurrentStage) > 0)
        UpdateBasicActiveStageUI(-1);
    else if (!isWatching && m_CurrentStage != CampaignTutorial::m_CurrentStage)
        UpdateBasicActiveStageUI(CampaignTutorial::m_CurrentStage);
}

void Panel_CampaignTutorial::Disabled() {
    CampaignTutorial::OnDisable();
    // No tween plays here; with the flag cleared, the next stage shown slides the panel in again.
    m_BottomPanelShowing = m_IsPaused = false;
}

void Panel_CampaignTutorial::PauseTweens() {
    m_IsPaused = true;
    CampaignTutorial::PauseTweens();
}

void Panel_CampaignTutorial::ResumeTweens() {
    m_IsPaused = false;
    CampaignTutorial::ResumeTweens();
}

FIELDS_OF(TutorialMarker, m_Button, m_WorldPoint, m_ShowsNextEdge, m_Sign, m_RestPosition, m_BobOffset)
FIELDS_OF(Panel_CampaignTutorial, m_StageUIParentObjects, m_StageUIParentObjectsHydro, m_BottomPanelTween,
          m_BottomPanelLocalize)
