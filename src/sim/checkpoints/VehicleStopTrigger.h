#pragma once

#include <string>

#include "engine/math/Color.h"
#include "engine/picking/Triggers.h"
#include "foundation/utils/UtilsLayers.h"
#include "sim/checkpoints/TriggerCallbackManager.h"
#include "sim/checkpoints/VehicleStopTriggers.h"

namespace engine {
class BoxCollider;
class MeshRenderer;
class ParticleSystem;
class SplineCurve;
}  // namespace engine
class SandboxItem;
class Vehicle;

// The victory flag of one vehicle. The vehicle collects it and stops, if it has picked up all of its
// checkpoints before.
class VehicleStopTrigger : public engine::Component, public ITriggerHandler {
    FIELDS(VehicleStopTrigger)

    // Set by the template.
    engine::Ref<engine::SceneObject> m_PoleAndFlag;  // hidden once the flag is collected
    engine::Ref<engine::SceneObject> m_Pole, m_PoleTop, m_PoleRope;
    engine::Ref<engine::SceneObject> m_PickupFX;
    engine::Ref<engine::BoxCollider> m_Collider;  // trigger volume for vehicles
    engine::Ref<engine::BoxCollider> m_HotSpot;   // to pick it with the pointer
    engine::Ref<engine::MeshRenderer> m_FlagMeshRenderer;
    engine::Ref<engine::SplineCurve> m_SplineComputer;

    std::string m_VehicleGuid;
    float m_Height = VehicleStopTriggers::DEFAULT_POLE_HEIGHT;
    float m_RotationDegrees = 0.0f;  // as the editor shows it
    bool m_Flipped = false;
    int m_IndexInScene = -1;
    engine::Ref<SandboxItem> m_SandboxItem;
    engine::Ref<engine::ParticleSystem> m_PickupParticleSystem;

    void Created() override;
    void Destroyed() override;

    int indexInScene() const override { return m_IndexInScene; }
    engine::Transform& transform() const override { return GetTransform(); }
    engine::Component& asObject() override { return *this; }
    void DoOnTriggerStay(engine::Collider* other, bool enter) override;
    bool WasReachedTooEarly() const { return m_HasWarnedAboutMissedCheckpoint; }
    void Restore();

    void SetFlagColor(engine::Color color);
    void SetHeight(float height);              // clamps to the limits
    void SetPoleScaleForHeight(float height);  // only fits the parts and colliders; m_Height stays
    void SetFlipped(bool flipped);
    std::string GetTextMeshString() const;  // the vehicle's label
    void ResolveOverlap();
    bool OverlapsOtherVehicleStopTriggers() const;
    void UpdateOutline();
    void DisableOutline();
    bool ShouldShowOutline() const;
    void Desaturate();
    void UnDesaturate();

  private:
    void WarnAboutMissedCheckpoint(const Vehicle& vehicle);
    void Collect(Vehicle& vehicle);

    bool m_HasWarnedAboutMissedCheckpoint = false;
};

// Stands on the flag's trigger volume, and reports its contacts to TriggerCallbackManager.
class VehicleStopTriggerCollide : public engine::Component, public engine::TriggerListener {
    FIELDS(VehicleStopTriggerCollide)

    void TriggerEntered(engine::Collider& other) override { HandleTriggerEvent(other, true); }
    void TriggerStayed(engine::Collider& other) override { HandleTriggerEvent(other, false); }
    uint32_t TriggerLayers() const override { return Utils::VEHICLE_LAYER_MASK; }
    void HandleTriggerEvent(engine::Collider& other, bool isOnEnter);
};
