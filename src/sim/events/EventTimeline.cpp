/*
 * Runs a row of stages one after the other and edits the list that holds them. StartSimulation
 * makes the first stage of m_Stages the active one; FixedUpdate_Manual then steps only that stage
 * and, once it is complete, hands over to its successor in the list. m_ActiveStage becomes null
 * after the last stage, which is what sets m_Complete. Restore takes all of this back, so that the
 * next run begins at the first stage again.
 */
#include "sim/events/EventTimeline.h"

#include <algorithm>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "physics/debug/DeterminismLog.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"

FIELDS_OF(EventTimeline, m_Header, m_Icon, m_Outline, m_RectTransform, m_OutlineRectTransform, m_OutlineColor,
          m_OutlineDisabledColor, m_OutlineHightlightColor, m_OutlineErrorColor)

namespace {

// Collects all timelines that this one starts, directly or through others. The editor prevents circles, but a
// level from elsewhere may contain one, so no timeline is visited twice.
void GatherDescendants(const EventTimeline& timeline, std::vector<const EventTimeline*>& found) {
    for (const EventStage* stage : timeline.m_Stages) {
        for (const EventUnit* unit : stage->m_Units) {
            const Vehicle* vehicle = unit->GetVehicle();
            if (!vehicle) continue;
            for (const Checkpoint* checkpoint : vehicle->m_Checkpoints) {
                const EventTimeline* child = checkpoint ? checkpoint->m_Timeline.Get() : nullptr;
                // The timeline that the search began with isn't in the list at first, so it ends
                // up there only if a circle leads back to it.
                if (!child || std::ranges::count(found, child) > 0) continue;
                found.push_back(child);
                GatherDescendants(*child, found);
            }
        }
    }
}

}  // namespace

void EventTimeline::Destroyed() {
    std::erase(EventTimelines::m_Timelines, this);
    DestroyManual();
}

EventStage* EventTimeline::CreateStage() {
    const engine::SceneObject* prefab = Prefabs::Instance().m_EventStage;
    EventStage* stage = prefab ? engine::SceneObject::Copy(*prefab, &Object()).Get<EventStage>() : nullptr;
    if (stage)
        stage->AssignParentTimeline(*this);
    else
        engine::LogWarning("Failed to instantiate stage");
    return stage;
}

EventStage* EventTimeline::AddStage() {
    return InsertStage(static_cast<int>(m_Stages.size()));
}

// The index must be between 0 and the number of stages; the latter appends. If no stage can be
// made, the list stays as it was. Only the new object is named here: inserting at 1 leaves the
// former "Stage 1" with its name at index 2.
EventStage* EventTimeline::InsertStage(int index) {
    EventStage* stage = CreateStage();
    if (!stage) return nullptr;
    m_Stages.emplace(m_Stages.begin() + index, stage);
    stage->Object().name = "Stage " + std::to_string(index);
    return stage;
}

int EventTimeline::IndexOf(const EventStage& stage) const {
    const auto found = std::find(m_Stages.begin(), m_Stages.end(), &stage);
    return found == m_Stages.end() ? -1 : static_cast<int>(found - m_Stages.begin());
}

EventStage* EventTimeline::StageAfter(const EventStage& stage) const {
    // A stage from elsewhere has the index -1, which makes next 0 and gives null. For the last of
    // three stages next is 3, which is past the end and also gives null.
    const auto next = static_cast<size_t>(IndexOf(stage) + 1);
    return next > 0 && next < m_Stages.size() ? m_Stages[next].Get() : nullptr;
}

void EventTimeline::CullEmptyStages(const EventStage* ignore) {
    std::erase_if(m_Stages, [ignore](EventStage* stage) {
        if (stage == ignore || !stage->IsEmpty()) return false;
        stage->Object().Destroy();
        return true;
    });
    // The stages behind a removed one have moved up in the list.
    for (EventStage* stage : m_Stages) stage->Reposition();
}

void EventTimeline::MoveStagesToStartTimeline() {
    if (EventTimelines::m_Timelines.empty()) return;
    EventTimeline& start = *EventTimelines::m_Timelines.front();
    // The own list is emptied before the loop, which runs over the old contents. Appending is
    // therefore possible even if this is the first timeline itself. The stages keep their order,
    // behind those already there.
    for (EventStage* stage : std::exchange(m_Stages, {})) {
        start.m_Stages.emplace_back(stage);
        stage->AssignParentTimeline(start);
    }
}

void EventTimeline::Clear() {
    for (EventStage* stage : std::exchange(m_Stages, {})) {
        stage->Object().Destroy();
        stage->Clear();
    }
    // No stages are left by now, so this only resets the flags and the active stage.
    Restore();
}

void EventTimeline::DestroyManual() {
    if (m_Divider) m_Divider->Destroy();
    m_Divider = nullptr;
}

bool EventTimeline::ContainsHydraulicPhase() const {
    return std::ranges::any_of(m_Stages,
                               [](const EventStage* stage) { return stage->ContainsHydraulicsPhase(); });
}

bool EventTimeline::HasChild(const EventTimeline& child) const {
    std::vector<const EventTimeline*> descendants;
    GatherDescendants(*this, descendants);
    return std::ranges::count(descendants, &child) > 0;
}

void EventTimeline::StartSimulation() {
    m_Started = true;
    m_Complete = false;
    KeloPhysics::DeterminismLog::LogEvent(nullptr, KeloPhysics::EventType::EventTimelineStartSimulation);
    StartStageSimulation(m_Stages.empty() ? nullptr : m_Stages.front().Get());
}

void EventTimeline::StartStageSimulation(EventStage* stage) {
    m_ActiveStage = stage;
    if (stage) stage->StartSimulation();
}

void EventTimeline::FixedUpdate_Manual() {
    if (!m_Started || m_Complete || !m_ActiveStage) return;
    m_ActiveStage->FixedUpdate_Manual();
    if (!m_ActiveStage->IsComplete()) return;
    // The next stage starts in the same step in which the previous one completes, but is first
    // updated in the step after that.
    StartStageSimulation(StageAfter(*m_ActiveStage));
    m_Complete = !m_ActiveStage;
}

void EventTimeline::Restore() {
    for (EventStage* stage : m_Stages) stage->Restore();
    m_Started = m_Complete = false;
    m_ActiveStage = nullptr;
}
