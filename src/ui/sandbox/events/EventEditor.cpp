#include "ui/sandbox/events/EventEditor.h"

#include "sim/events/EventStage.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "ui/build/GameUI.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

void EventEditor::Init() {
    EventTimelines::CreateTimeline();
}

void EventEditor::Clear() {
    if (GameUI::m_Instance) GameUI::m_Instance->m_EventEditor->m_CollapsePanel->Collapse();
    EventTimelines::Clear();
}

void EventEditor::RemoveUnit(engine::SceneObject& source) {
    while (EventUnit* unit = EventTimelines::GetUnitMatchingGameObject(source))
        unit->m_ParentStage->DestroyUnit(*unit);
}
