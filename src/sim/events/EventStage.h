#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "records/sim/EventUnitType.h"

namespace engine {
class Element;
class Image;
class Label;
}  // namespace engine
class EventTimeline;
class EventUnit;
class Vehicle;

// Units that start together and must all be complete before their timeline goes on: a column of the event
// editor.
class EventStage : public engine::Component {
    FIELDS(EventStage)
    static constexpr float HalfWidth = 22.5f;  // as rows count it

    std::vector<engine::Ref<EventUnit>> m_Units;
    engine::Ref<EventTimeline> m_ParentTimeline;
    bool m_Started = false;
    bool m_SkipHungCheck = false;
    int m_AbsoluteStageIndex = 0;  // counted over all timelines

    engine::Ref<engine::Label> m_Header;
    engine::Ref<engine::Image> m_Outline;
    engine::Ref<engine::SceneObject> m_IconsParent;
    int m_SingleIconHeight = 0;
    engine::Ref<engine::Element> m_RectTransform;
    std::vector<engine::Element*> m_ResizeIconsList;

    void Destroyed() override;

    EventUnit* CreateUnit();
    EventUnit* AddUnit(engine::SceneObject& source, EventUnitType type);
    void DestroyUnit(EventUnit& unit);
    void MoveUnit(EventUnit& unit, EventStage& destination);
    void CullEmptyUnits();
    void Clear();
    void AssignParentTimeline(EventTimeline& timeline);
    bool IsEmpty() const { return m_Units.empty(); }
    int GetNumUnitsWithLabel() const;
    bool ContainsHydraulicsPhase() const;

    void UpdateLabel();
    std::string GetStageLabel() const;
    static std::string FormatStageLabel(int index);  // "A" to "ZZ", and nothing after that

    void StartSimulation();
    void FixedUpdate_Manual();
    bool IsComplete() const;
    bool IsHung() const { return !m_SkipHungCheck && GetHungVehicle(); }
    Vehicle* GetHungVehicle() const;
    void Restore();

    // Its display: EventDisplay.cpp.
    void UpdateManual();
    void Reposition();
    float GetMiddleX() const;  // beside the positions of the timelines
    void UpdateIcons();
    void ResizeIcons();
    void RepositionIcons(const std::vector<engine::Element*>& icons);
    void HightlightOn(engine::Color color);
    void HightlightOff(engine::Color color);
};
