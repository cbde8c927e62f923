#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

class TweenPosition;
namespace engine {
class Element;
class Label;
}  // namespace engine

// Stays with one of the bars' buttons, or with a point of the level, and bobs to catch the eye.
class TutorialMarker : public engine::Component {
    FIELDS(TutorialMarker)
    std::string m_Button;  // as TutorialButtons names it; the marker is only seen while the button is
    engine::Vector2 m_WorldPoint;
    bool m_LeadsOn = false;  // along the next piece that is to be drawn, over and over
    engine::Ref<engine::Element> m_Sign;
    engine::Vector2 m_Rest, m_Bob;  // the sign's place, and how far it swings out from there

    void Advance(float seconds);

  private:
    float m_Seconds = 0.0f;
};

// The tutorial's part of the interface: markers for the current stage, and its text on a panel that slides in
// from below.
class Panel_CampaignTutorial : public engine::Component {
    FIELDS(Panel_CampaignTutorial)
    using Overlays = std::vector<engine::Ref<engine::SceneObject>>;  // by stage; one may have none

    Overlays m_StageUIParentObjects, m_StageUIParentObjectsHydro;
    engine::Ref<TweenPosition> m_BottomPanelTween;
    engine::Ref<engine::Label> m_BottomPanelLocalize;
    int m_CurrentStage = -1;  // whose overlay is shown
    bool m_BottomPanelShowing = false;

    void LateUpdate() override;
    void Disabled() override;

    // At -1 nothing is shown.
    void UpdateBasicActiveStageUI(int currentStage);
    void UpdateHydraulicsActiveStageUI(int currentStage);
    void PauseTweens();
    void ResumeTweens();

  private:
    void UpdateBasic(bool isWatching);
    void ShowStage(const Overlays& overlays, int stage, const std::string& key);
    void SlideBottomPanel(bool in);
    void AdvanceMarkers(float seconds);

    bool m_IsPaused = false;
};
