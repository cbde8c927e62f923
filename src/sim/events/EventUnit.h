#pragma once

#include <string>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "records/sim/EventUnitType.h"

namespace engine {
class Element;
class Image;
class Label;
}  // namespace engine
class EventStage;
class HydraulicsPhase;
class PointerEvents;
class Vehicle;
class VehicleRestartPhase;
class ZedAxisVehicle;

// Something that a stage starts: a vehicle, a boat or aircraft, a hydraulics phase or a restart phase. It is
// also the icon for this in the event editor.
class EventUnit : public engine::Component {
    FIELDS(EventUnit)

    static constexpr float NO_PROGRESS_TIMEOUT_SECONDS = 5.0f;

    EventUnitType m_Type = EventUnitType::NONE;
    engine::Ref<engine::SceneObject> m_SourceObject;
    engine::Ref<EventStage> m_ParentStage;
    float m_ElapsedSeconds = 0.0f;  // since its stage has started
    bool m_StartedSimulation = false;

    engine::Ref<engine::SceneObject> m_BackgroundHover, m_BackgroundSelected;
    engine::Ref<engine::Image> m_Icon;
    engine::Ref<engine::Label> m_Text;  // only shown on restart phases
    engine::Ref<PointerEvents> m_IconEvents;
    engine::Ref<engine::SceneObject> m_InsertLine;
    engine::Ref<engine::Image> m_InsertLineTop, m_InsertLineBottom;
    engine::Ref<engine::SceneObject> m_Off;  // marks a hydraulics phase that takes no new pistons
    engine::Ref<engine::Element> m_RectTransform;
    engine::Vector3 m_OffsetFromPointer;  // while the icon is dragged in the event editor
    engine::Vector2 m_StartMovementPos;   // where that drag began

    void Destroyed() override;

    // These return null if the unit is of another type, or if its object has been destroyed.
    HydraulicsPhase* GetHydraulicsPhase() const;
    Vehicle* GetVehicle() const;
    VehicleRestartPhase* GetVehicleRestartPhase() const;
    ZedAxisVehicle* GetZedAxisVehicle() const;
    std::string GetSourceGuid() const;
    bool IsEmpty() const { return m_Type == EventUnitType::NONE; }

    void FixedUpdate_Manual();
    void StartSimulation();
    bool IsComplete() const;
    // Returns the vehicle on which the stage waits in vain: it has made no progress for
    // NO_PROGRESS_TIMEOUT_SECONDS, although its motor runs.
    Vehicle* GetHungVehicle() const;
    void Restore();

    void SetSprite(const engine::SceneObject& source);
    void SetText(std::string text);

    // Its display in the event editor, in EventDisplay.cpp.
    void Select();
    void DeSelect();
    void Hover();
    void UnHover();
    void SetInsertLineColor(engine::Color color);

  private:
    template <class Action>
    void WithSource(Action action) const;
};
