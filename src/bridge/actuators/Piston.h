#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"

class BridgeEdge;
class BridgeJoint;
class PistonSlider;
class ToolTip;
namespace engine {
class BoxCollider;
class SpriteRenderer;
}  // namespace engine

// The setting of a hydraulic edge: how far it shrinks or stretches when a hydraulics phase moves it. The
// player changes it with a slider.
class Piston : public engine::Component {
    FIELDS(Piston)

    engine::Ref<PistonSlider> m_Slider;
    // A bar beyond joint B that shows how far the piston will stretch.
    engine::Ref<engine::SpriteRenderer> m_ExtenderLimits;
    // The visible bolts at both ends, shown during a run.
    engine::Ref<engine::SceneObject> m_PinionA;
    engine::Ref<engine::SceneObject> m_PinionB;
    std::string m_Guid;
    engine::Ref<BridgeJoint> m_JointA;
    engine::Ref<BridgeJoint> m_JointB;
    engine::Ref<BridgeEdge> m_Edge;
    engine::Ref<engine::BoxCollider> m_EdgeCollider;
    engine::Ref<ToolTip> m_ToolTip;
    engine::Voice m_ActivatingAudioLoop;  // plays while a phase moves the piston

    void Destroyed() override;

    void UpdateManual();
    void UpdatePinions();
    float GetTargetLengthScale() const;     // target length divided by the edge's length, 0.5 to 1.5
    int GetTargetLengthPercentage() const;  // change of the length in percent, -50 to 50
    float CalculatePistonAngle() const;     // degrees from the x axis, -180 to 180
    bool ShouldDisplayPistionUI() const;
    bool ExtenderLimitsShouldBeVisible() const;
    void UpdateExtenderLimits();
    void CreateToolTip();
    void UpdateToolTip();
    bool ShouldShowToolTip() const;
    void PlayLoopingAudio();
    void StopLoopingAudio(bool skipTail);
};
