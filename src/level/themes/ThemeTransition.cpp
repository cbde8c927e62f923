/*
 * Slides two sets of scenery at once by hanging each under a temporary object that moves from a
 * start to an end object. Start() builds both groups, UpdateManual() must then be called each
 * frame, and when the time is up End() hands the children over. Both groups empty their start
 * objects before End() fills an end object, so the two sets don't mix in the current level's
 * object.
 */
#include "level/themes/ThemeTransition.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "level/themes/Theme.h"

using engine::SceneObject;

namespace {

// Moves the last child first, which reverses the order. Each transition calls this twice, which restores it.
void MoveChildren(SceneObject& from, SceneObject& to) {
    while (!from.Children().empty()) from.Children().back()->SetParent(&to);
}

}  // namespace

TransitionGroup::TransitionGroup(SceneObject& start, SceneObject& end)
    : m_Start(&start), m_End(&end), m_Moving(&SceneObject::Make(start.name + " to " + end.name)) {
    m_Moving->transform.SetPosition(start.transform.Position());
    MoveChildren(start, *m_Moving);
}

void TransitionGroup::Interpolate(float t) {
    m_Moving->transform.SetPosition(Lerp(m_Start->transform.Position(), m_End->transform.Position(), t));
}

void TransitionGroup::End() {
    m_Moving->transform.SetPosition(m_End->transform.Position());
    MoveChildren(*m_Moving, *m_End);
    m_Moving->Destroy();
}

// Theme::m_Instance and its three level objects must exist. The current scenery ends up under
// m_PrevLevel, and that of m_NextLevel under m_CurrentLevel.
void ThemeTransition::TransitionToNextLevel() {
    Start(*Theme::m_Instance->m_PrevLevel, *Theme::m_Instance->m_NextLevel);
}

void ThemeTransition::TransitionToPrevLevel() {
    Start(*Theme::m_Instance->m_NextLevel, *Theme::m_Instance->m_PrevLevel);
}

void ThemeTransition::Start(SceneObject& leavesTo, SceneObject& comesFrom) {
    SceneObject& current = *Theme::m_Instance->m_CurrentLevel;
    m_Groups.clear();
    m_Groups.emplace_back(current, leavesTo);
    m_Groups.emplace_back(comesFrom, current);
    m_ElapsedSeconds = 0.0f;
    m_InProgress = true;
}

void ThemeTransition::UpdateManual() {
    if (!m_InProgress) return;
    // The cap makes the quotient below end at exactly 1, however long the last frame was.
    m_ElapsedSeconds =
        std::min(m_ElapsedSeconds + engine::Time::UnscaledFrameTime(), TRANSITION_TIME_SECONDS);
    // Eases in and out: after 0.125 of 0.5 seconds the quotient is 0.25 and t about 0.16; halfway
    // both are 0.5.
    const float t = engine::SmoothStep(0.0f, 1.0f, m_ElapsedSeconds / TRANSITION_TIME_SECONDS);
    for (TransitionGroup& group : m_Groups) group.Interpolate(t);
    if (!engine::Approximately(t, 1.0f)) return;
    for (TransitionGroup& group : m_Groups) group.End();
    m_InProgress = false;
}
