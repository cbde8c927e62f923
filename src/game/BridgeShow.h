#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

struct BridgeSaveData;
namespace engine {
class Animator;
class Camera;
class Label;
}  // namespace engine

// A bridge, the width of its valley, and who wants to cross.
struct ShowAct {
    FIELDS(ShowAct)
    std::string m_Title;  // key of its text
    std::shared_ptr<const BridgeSaveData> m_Bridge;
    float m_Gap = 12.0f;
    engine::Ref<engine::SceneObject> m_Vehicle;
    float m_Speed = 4.0f;
    float m_ViewHeight = 0.0f;                // half of it; 0 fits the gap
    engine::Ref<engine::SceneObject> m_Boat;  // waits in front of the bridge until hydraulics have opened it
};

// What plays while nobody builds: the valley opens, a bridge grows across it, somebody drives over. Then the
// next one.
class BridgeShow : public engine::Component {
    FIELDS(BridgeShow)
    std::vector<ShowAct> m_Acts;
    engine::Ref<engine::SceneObject> m_LeftBank, m_RightBank, m_Water;
    engine::Ref<engine::Camera> m_Camera;
    engine::Ref<engine::Animator> m_Caption;
    engine::Ref<engine::Label> m_Title, m_Cost;
    engine::Ref<engine::SceneObject> m_Confetti;  // template
    float m_GroundHeight = 5.0f;
    float m_WaterHeight = 2.0f;

    void Started() override;
    void Update() override;
    void FixedUpdate() override;

    size_t CurrentAct() const { return m_Act; }

  private:
    enum class Step { OpenValley, Build, Drive, TakeDown };

    void Enter(Step step);
    void OpenValley(float share);
    void PlaceCamera();
    void ColorLandscape();
    void Build();
    void ShowCaption();
    void Drive();
    void SendVehicle();
    void PlaceBoat();
    bool IsOver() const;
    void ShowOutcome();  // a splash or confetti
    void TakeDown(float share);
    void Clear();

    Step m_Step = Step::OpenValley;
    size_t m_Act = 0;
    float m_StepTime = 0.0f;
    bool m_HasShownOutcome = false;
    float m_OverTime = 0.0f;  // since the vehicle arrived or fell
    float m_OldGap = 0.0f, m_OldView = 0.0f;
    float m_Gap = 0.0f;
    size_t m_NextPhase = 0;
    float m_PhasePause = 0.0f;
    float m_BoatWay = 0.0f;
    std::optional<engine::Color> m_WaterColor;  // its own
};
