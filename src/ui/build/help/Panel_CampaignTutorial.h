#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/ui/AfterLayout.h"

class TweenPosition;
namespace engine {
class Element;
class Label;
}  // namespace engine

// A sign that points at a button of the tool bars, or at a point of the level, and bobs to attract attention.
class TutorialMarker : public engine::AfterLayout {
    FIELDS(TutorialMarker)
    // A name of TutorialButtons::Find, or empty; the sign is hidden while the button is.
    std::string m_Button;
    engine::Vector2 m_WorldPoint;
    bool m_ShowsNextEdge = false;  // moves along the next edge to draw, again and again
    engine::Ref<engine::Element> m_Sign;
    engine::Vector2 m_RestPosition, m_BobOffset;  // of m_Sign

    void Advance(float seconds) { m_Seconds += seconds; }
    void LaidOut() override;

  private:
    float m_Seconds = 0.0f;
};

// The tutorial's part of the interface: signs for the current stage, and its text on a panel that slides in
// from below.
class Panel_CampaignTutorial : public engine::Component {
    FIELDS(Panel_CampaignTutorial)
    // Indexed by stage; null for a stage without an overlay.
    using Overlays = std::vector<engine::Ref<engine::SceneObject>>;

    Overlays m_StageUIParentObjects, m_StageUIParentObjectsHydro;
    engine::Ref<TweenPosition> m_BottomPanelTween;
    engine::Ref<engine::Label> m_BottomPanelLocalize;
    int m_CurrentStage = -1;  // the stage whose overlay is shown; -1 for none
    bool m_BottomPanelShowing = false;

    void LateUpdate() override;
    void Disabled() override;

    // -1 hides the overlay and the text.
    void UpdateBasicActiveStageUI(int currentStage);
    void UpdateHydraulicsActiveStageUI(int currentStage);
    void PauseTweens();
    void ResumeTweens();

  private:
    void UpdateBasic(bool isWatching);
    void ShowStage(const Overlays& overlays, int stage, const std::string& key);
    void SlideBottomPanel(bool in);

    bool m_IsPaused = false;
};
