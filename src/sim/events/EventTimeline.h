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

// Stages that run one after the other: a row of the event editor.
class EventTimeline : public engine::Component {
    FIELDS(EventTimeline)

    engine::Ref<Checkpoint> m_Checkpoint;  // which starts it; none for the one that starts with the run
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

    EventStage* CreateStage();  // below it, but not in its list
    EventStage* AddStage();
    EventStage* InsertStage(int index);
    int IndexOf(const EventStage& stage) const;  // -1 for a stranger
    EventStage* StageAfter(const EventStage& stage) const;
    void CullEmptyStages(const EventStage* ignore);
    void MoveStagesToStartTimeline();
    void Clear();
    void DestroyManual();
    bool ContainsHydraulicPhase() const;
    // Whether a vehicle of this timeline starts the other one, also by way of further timelines.
    bool HasChild(const EventTimeline& child) const;

    void StartSimulation();
    void StartStageSimulation(EventStage* stage);
    void FixedUpdate_Manual();
    void Restore();

    // Its display: EventDisplay.cpp.
    void UpdateManual();
    void UpdateUI();
    void SetCheckpointSprite();
    void AddDivider(engine::SceneObject& parent);
    void CopyFrom(const EventTimeline& source);
    std::vector<EventTimeline*> GetStartedTimelines() const;  // by the checkpoints of its vehicles
    // Itself, then those, each followed by its own. None is listed twice: a file may hold a circle.
    void ListWithStartedTimelines(std::vector<EventTimeline*>& list);
    // How far its highest stage reaches beyond a single icon, above and below alike.
    float GetExtraHeight(float iconHeight) const;

  private:
    void CopyCheckpoint(const Checkpoint& original);
};
