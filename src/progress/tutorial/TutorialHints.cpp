#include "progress/tutorial/TutorialHints.h"

#include <algorithm>
#include <cmath>

#include "bridge/tools/ToolLines.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "progress/tutorial/TutorialScripts.h"
#include "view/GameLook.h"

using engine::SceneObject;
using engine::Vector2;
using TutorialScripts::IsSamePlace;

namespace {

constexpr float Depth = -4.0f;  // in front of the beams

bool Joins(const TutorialHints::GhostEdge& ghost, Vector2 a, Vector2 b) {
    return (IsSamePlace(ghost.start, a) && IsSamePlace(ghost.end, b)) ||
           (IsSamePlace(ghost.start, b) && IsSamePlace(ghost.end, a));
}

SceneObject& ShowCopy(const SceneObject& model) {
    SceneObject& copy = SceneObject::Copy(model, model.Parent());
    copy.SetActive(true);
    return copy;
}

void MarchDashes(engine::Line& line, float widthFactor) {
    const float marched = GameLook::m_Instance->m_PlacementLineAnimSpeed * engine::Time::UnscaledNow();
    line.m_TextureOffset = std::fmod(-marched, 1.0f);
    line.m_Width = widthFactor * ToolLines::DashedWidth();
}

}  // namespace

void TutorialHint::Show(bool shown) {
    if (!shown) m_Seconds = 0.0f;
    Object().SetActive(shown);
}

void TutorialHint::Advance(float seconds) {
    constexpr float RestSeconds = 0.5f;  // at the end, so that the player sees where the drag ends
    m_Seconds = std::fmod(m_Seconds + seconds, m_Delay + m_Time + RestSeconds);
    const float share = Ease(m_EaseType, engine::Clamp01((m_Seconds - m_Delay) / m_Time));
    const Vector2 place = Lerp(m_StartPos, m_MoveToPos, share);
    GetTransform().SetPosition({place, GetTransform().Position().z});
    if (!m_Box) return;
    // Length of the diagonal; in a smaller rectangle the dashes would run together.
    constexpr float SmallestBox = 0.6f;
    if (Distance(m_StartPos, place) < SmallestBox) return m_Box->m_Points.clear();
    m_Box->SetRectangle({m_StartPos, Depth}, {place, Depth});
    MarchDashes(*m_Box, 1.0f);
}

void TutorialHints::UpdateManual() {
    constexpr float RingDegreesPerSecond = 60.0f;
    const float seconds = engine::Time::UnscaledFrameTime();
    for (TutorialHint* hint : Object().GetAllBelow<TutorialHint>())
        hint->Advance(m_IsPaused ? 0.0f : seconds);
    for (const GhostEdge& ghost : m_Edges) MarchDashes(*ghost.line, 2.0f);
    m_JointRotationTransform->transform.SetAngle(RingDegreesPerSecond * engine::Time::UnscaledNow());
}

void TutorialHints::HideHints() {
    for (TutorialHint* hint : Object().GetAllBelow<TutorialHint>()) hint->Show(false);
    m_JointRotationTransform->SetActive(false);
}

void TutorialHints::AddJoint(Vector2 place) {
    m_Joints.push_back(&ShowCopy(*m_GhostJoint));
    m_Joints.back()->transform.SetPosition({place, Depth});
}

void TutorialHints::AddEdge(Vector2 start, Vector2 end) {
    auto* line = ShowCopy(*m_GhostEdge).Get<engine::Line>();
    line->m_Points = {{start, Depth}, {end, Depth}};
    m_Edges.push_back({start, end, line});
}

bool TutorialHints::HasGhostEdge(Vector2 a, Vector2 b) const {
    return std::ranges::any_of(m_Edges, [&](const GhostEdge& ghost) { return Joins(ghost, a, b); });
}

void TutorialHints::RemoveGhostJoint(Vector2 place) {
    const auto ghost = std::ranges::find_if(
        m_Joints, [&](const auto& joint) { return IsSamePlace(joint->transform.Position().XY(), place); });
    if (ghost == m_Joints.end()) return;
    (*ghost)->Destroy();
    m_Joints.erase(ghost);
}

void TutorialHints::RemoveGhostEdge(Vector2 a, Vector2 b) {
    const auto ghost =
        std::ranges::find_if(m_Edges, [&](const GhostEdge& edge) { return Joins(edge, a, b); });
    if (ghost == m_Edges.end()) return;
    ghost->line->Object().Destroy();
    m_Edges.erase(ghost);
}

FIELDS_OF(TutorialHint, m_StartPos, m_MoveToPos, m_Delay, m_Time, m_EaseType, Optional, m_Box)
FIELDS_OF(TutorialHints, m_SelectionBox, m_SelectionLeftHydro, m_SelectionRightHydro, m_MoveJointTween,
          m_MoveHydroSliderTween, m_JointRotationTransform, m_GhostJoint, m_GhostEdge)
