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

// A stage of an EventTimeline: units that start together, and must all be complete before the next stage
// starts. It is also the column that shows them in the event editor.
class EventStage : public engine::Component {
    FIELDS(EventStage)
    static constexpr float HalfWidth = 22.5f;  // in the units of the editor's canvas

    std::vector<engine::Ref<EventUnit>> m_Units;
    engine::Ref<EventTimeline> m_ParentTimeline;
    bool m_Started = false;
    bool m_SkipHungCheck = false;  // the player has chosen to wait
    int m_AbsoluteStageIndex = 0;  // counted over all timelines

    engine::Ref<engine::Label> m_Header;
    engine::Ref<engine::Image> m_Outline;
    engine::Ref<engine::SceneObject> m_IconsParent;
    int m_SingleIconHeight = 0;  // in canvas units
    engine::Ref<engine::Element> m_RectTransform;
    std::vector<engine::Element*> m_ResizeIconsList;  // buffer for ResizeIcons

    void Destroyed() override;

    EventUnit* CreateUnit();  // only makes the icon; AddUnit also gives it its source, and a place in m_Units
    EventUnit* AddUnit(engine::SceneObject& source, EventUnitType type);
    void DestroyUnit(EventUnit& unit);
    void MoveUnit(EventUnit& unit, EventStage& destination);
    void CullEmptyUnits();  // takes units of the type NONE off the list
    void Clear();
    void AssignParentTimeline(EventTimeline& timeline);
    bool IsEmpty() const { return m_Units.empty(); }
    int GetNumUnitsWithLabel() const;
    bool ContainsHydraulicsPhase() const;

    void UpdateLabel();
    std::string GetStageLabel() const;
    static std::string FormatStageLabel(int index);  // "A" to "ZZ", then empty

    void StartSimulation();
    void FixedUpdate_Manual();
    bool IsComplete() const;
    // A stage hangs if one of its vehicles doesn't get on any more.
    bool IsHung() const { return !m_SkipHungCheck && GetHungVehicle(); }
    Vehicle* GetHungVehicle() const;
    void Restore();

    // Its display in the event editor, in EventDisplay.cpp.
    void UpdateManual();
    void Reposition();
    float GetMiddleX() const;  // in the coordinates of the timelines' parent
    void UpdateIcons();
    void ResizeIcons();
    void RepositionIcons(const std::vector<engine::Element*>& icons);
    void HightlightOn(engine::Color color);
    void HightlightOff(engine::Color color);
};
