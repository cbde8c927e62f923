#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
class Image;
class Label;
}  // namespace engine
class Checkpoint;
class EventStage;

// Stages that run one after the other. It is also the row that shows them in the event editor.
class EventTimeline : public engine::Component {
    FIELDS(EventTimeline)

    engine::Ref<Checkpoint> m_Checkpoint;  // starts the timeline; null if it starts with the run
    std::vector<engine::Ref<EventStage>> m_Stages;
    engine::Ref<EventStage> m_ActiveStage;
    bool m_Started = false;
    bool m_Complete = false;

    engine::Ref<engine::Label> m_Header;
    engine::Ref<engine::Image> m_Icon, m_Outline;
    engine::Ref<engine::Element> m_RectTransform, m_OutlineRectTransform;
    engine::Color m_OutlineColor, m_OutlineDisabledColor, m_OutlineHightlightColor, m_OutlineErrorColor;
    engine::Ref<engine::SceneObject> m_Divider;
    engine::Ref<engine::Element> m_DividerRectTransform;

    void Destroyed() override;

    EventStage* CreateStage();  // as a child object, but not yet in m_Stages
    EventStage* AddStage();
    EventStage* InsertStage(int index);
    int IndexOf(const EventStage& stage) const;  // -1 if it isn't in this timeline
    EventStage* StageAfter(const EventStage& stage) const;
    void CullEmptyStages(const EventStage* ignore);
    void MoveStagesToStartTimeline();
    void Clear();
    void DestroyManual();
    bool ContainsHydraulicPhase() const;
    // Whether a vehicle of this timeline starts `child` by a checkpoint, directly or through other timelines.
    bool HasChild(const EventTimeline& child) const;

    void StartSimulation();
    void StartStageSimulation(EventStage* stage);
    void FixedUpdate_Manual();
    void Restore();

    // Its display in the event editor, in EventDisplay.cpp.
    void UpdateManual();
    void UpdateUI();
    void SetCheckpointSprite();
    void AddDivider(engine::SceneObject& parent);
    void CopyFrom(const EventTimeline& source);
    // Those that start at a checkpoint of its vehicles.
    std::vector<EventTimeline*> GetChildTimelines() const;
    // Adds this timeline to the list, then all that it starts, and so on. Each is only added once, because
    // the timelines in a damaged file may start each other in a circle.
    void ListWithDescendants(std::vector<EventTimeline*>& list);
    // How far the highest stage extends above a row of single icons. It extends below the row by as much.
    float GetExtraHeight(float iconHeight) const;

  private:
    void CopyCheckpoint(const Checkpoint& original);
};
