#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/picking/Triggers.h"
#include "foundation/utils/UtilsLayers.h"
#include "sim/checkpoints/TriggerCallbackManager.h"

namespace engine {
class BoxCollider;
class MeshRenderer;
class ParticleSystem;
class SplineCurve;
}  // namespace engine
class EventTimeline;
class SandboxItem;

enum class CheckpointType { Star, Stop, Reverse };

// A checkpoint of one vehicle, which has to pick it up before it can collect its flag. A checkpoint can also
// start a timeline, and stop the vehicle until a VehicleRestartPhase sends it on or back.
class Checkpoint : public engine::Component, public ITriggerHandler {
    FIELDS(Checkpoint)

    // Set by the template, which contains all three types.
    engine::Ref<engine::SceneObject> m_Star, m_Stop, m_Reverse;
    engine::Ref<engine::MeshRenderer> m_StarMeshRenderer, m_StopMeshRenderer, m_ReverseMeshRenderer;
    engine::Ref<engine::SplineCurve> m_StarSpline, m_StopSpline;
    std::vector<engine::Ref<engine::SplineCurve>> m_ReverseSplines;
    engine::Ref<engine::SceneObject> m_StarPickupFX, m_StopPickupFX, m_ReversePickupFX;
    engine::Ref<engine::BoxCollider> m_Hotspot;  // to pick it with the pointer

    std::string m_Guid;
    std::string m_VehicleGuid;
    std::string m_VehicleRestartPhaseGuid;
    bool m_TriggerTimeline = false;
    bool m_StopVehicle = false;
    bool m_ReverseVehicleOnRestart = false;
    engine::Ref<EventTimeline> m_Timeline;
    engine::Color m_Color = engine::Color::White();
    int m_IndexInScene = -1;
    engine::Ref<SandboxItem> m_SandboxItem;
    engine::Ref<engine::ParticleSystem> m_PickupParticleSystem;

    void Created() override;
    void Started() override;
    void Destroyed() override;

    int indexInScene() const override { return m_IndexInScene; }
    engine::Transform& transform() const override { return GetTransform(); }
    engine::Component& asObject() override { return *this; }
    void DoOnTriggerStay(engine::Collider* other, bool enter) override;
    void Restore();
    void DestroyManual();

    CheckpointType GetCheckpointType() const;
    const char* GetMissedKey() const;  // text key for a vehicle that reaches its flag without this checkpoint
    void SetColor(engine::Color color);
    void RefreshMesh();  // shows the parts for GetCheckpointType, with the two functions below
    void EnableCheckpointType(CheckpointType type);
    void EnableCheckpointMesh(CheckpointType type);
    void DisableCheckpointMeshes();
    engine::SceneObject* GetEffectPrefab() const;
    void PlayPickupFX();
    void StopPickupFX();
    void DestroyPickupFX();
    void PlayPickupAudio();
    void Pulse();
    void ResetScale();
    void ResetHeartbeatTimer() { m_HeartbeatTimer = 0.0f; }

    std::string GetTextMeshString() const;
    void UpdateFloatingText();
    void UpdateOutline();
    void DisableOutline();
    void Desaturate();
    void UnDesaturate();
    bool IsParentVehicleShowingToolTip() const;

  private:
    std::array<engine::MeshRenderer*, 3> Meshes() const;  // indexed by CheckpointType
    engine::SceneObject& MeshOfType() const;

    std::array<engine::Vector3, 3> m_MeshScales;
    float m_HeartbeatTimer = 0.0f;
    bool m_WasReachedOutOfOrder = false;  // reached in this run before an earlier checkpoint
};

// Stands on the checkpoint's trigger volume, and reports its contacts to TriggerCallbackManager.
class CheckpointCollide : public engine::Component, public engine::TriggerListener {
    FIELDS(CheckpointCollide)

    void TriggerEntered(engine::Collider& other) override { HandleTriggerEvent(other, true); }
    void TriggerStayed(engine::Collider& other) override { HandleTriggerEvent(other, false); }
    uint32_t TriggerLayers() const override { return Utils::VEHICLE_LAYER_MASK; }
    void HandleTriggerEvent(engine::Collider& other, bool isOnEnter);
};
