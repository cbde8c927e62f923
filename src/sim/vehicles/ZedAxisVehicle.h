#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"
#include "engine/text/TextKey.h"
#include "physics/math/shapes/PolygonShape.h"
#include "records/RecordDefaults.h"

namespace engine {
class BoxCollider;
class MeshRenderer;
class SplineCurve;
}  // namespace engine
class SandboxItem;
class TwoPlanesCuttingController;
struct ZedAxisVehicleProxy;

enum class ZedAxisVehicleType { BOAT, PLANE };

// A boat or aircraft that crosses the level from back to front, along the z axis. As the physics world is
// flat, the vehicle has a row of cross-sections there, its profiles. They are enabled one after the other
// while it passes the bridge.
class ZedAxisVehicle : public engine::Component, public RecordDefaults<ZedAxisVehicleProxy> {
    FIELDS(ZedAxisVehicle)

    // Set by the template.
    engine::TextKey m_DisplayNameLocKey;
    ZedAxisVehicleType m_Type = ZedAxisVehicleType::BOAT;
    float m_DefaultSpeed = 0.0f;
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    // Flat silhouette, shown while the player builds.
    engine::Ref<engine::MeshRenderer> m_OutlineMeshRenderer;
    engine::Ref<engine::SplineCurve> m_OutlineSplineComputer;
    std::vector<engine::Ref<engine::SceneObject>> m_CuttingQuadsEditorOnly;
    // If the template lists none: all.
    std::vector<engine::Ref<TwoPlanesCuttingController>> m_CuttingPlaneControllers;
    engine::Ref<engine::SceneObject> m_PhysicsPrefab;  // its children are the profiles
    engine::Ref<engine::BoxCollider> m_BoxCollider;
    engine::Ref<engine::SceneObject> m_ProfileOutlines;  // its children mark where each profile begins
    engine::Ref<engine::SceneObject> m_DayLights, m_NightLights;
    std::string m_InAudioGroup = "[None]", m_LoopAudioGroup = "[None]", m_OutAudioGroup = "[None]";

    // Stored in the level.
    std::string m_Guid;
    float m_TimeDelaySeconds = 0.0f;  // after its stage has started
    engine::Vector3 m_SpawnPos;
    float m_Speed = 0.0f;            // metres per second
    float m_RotationDegrees = 0.0f;  // as the editor shows it

    engine::Ref<SandboxItem> m_SandboxItem;
    engine::Ref<engine::SceneObject> m_Physics;
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;
    int m_CurrentProfileIndex = -1;

    void Created() override;
    void Destroyed() override;

    void EnablePhysics();
    void StartSimulation();
    void EndSimulation();
    void Restore();
    void FixedUpdateManual();
    void UpdateManual();
    bool IsSimulating() const { return m_Physics.Get() != nullptr; }
    bool TravelledCompletelyOutOfWorld() const;
    float Depth() const;  // length along the z axis
    void InitProfiles();
    void UpdateProfiles();
    void DisposeProfiles();

    void MaybeTurnOnLights();
    void TurnLightsOn();
    void TurnLightsOff();
    bool LightsAreOn() const;
    void FadeOutLoopSound();
    void StopLoopSoundImmediate();
    void LinkToCuttingPlane(engine::SceneObject* plane1, engine::SceneObject* plane2);
    void UnLinkFromCuttingPlane() { LinkToCuttingPlane(nullptr, nullptr); }

    void SetSpeed(float speed);
    ZedAxisVehicleProxy ToProxy() const;
    ZedAxisVehicleProxy DefaultRecord() const override;
    ZedAxisVehicle* Duplicate(engine::Vector3 offset);
    void UpdateOutline();
    void DisableOutline();
    void CreateOutlineMeshFromSpline();
    void UpdatePolygonShapes();
    bool IsInGround() const;
    std::string GetTextMeshString() const;  // the label of its stage

  private:
    void FadeWhileLeaving();
    void OnLeftWorld();
    void FadeOutSounds(float seconds);

    bool m_HasCreatedOutlineMesh = false;
    engine::Voice m_StartSound, m_MoveLoop;
    bool m_HasMoveLoop = false;
    std::vector<engine::Ref<engine::SceneObject>> m_GameplayProfiles, m_PhysicsProfiles;
};
