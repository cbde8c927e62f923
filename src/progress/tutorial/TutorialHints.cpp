/*
 * Animates the drag hints and keeps the ghosts of joints and edges that the player still has to
 * build. CampaignTutorial hides the hints and adds a stage's ghosts when the stage begins, then
 * removes ghosts as matching edges are built; once HasGhosts is false, the next stage loads.
 * Movement follows unscaled time, so slow motion in the simulation doesn't slow it.
 */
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
#include "view/GameUIBase.h"

using engine::SceneObject;
using engine::Vector2;
using TutorialScripts::IsSamePoint;

namespace {

constexpr float Depth = -4.0f;  // in front of the beams

// The player may draw an edge from either end, so both orders count.
bool Connects(const TutorialHints::GhostEdge& ghost, Vector2 a, Vector2 b) {
    return (IsSamePoint(ghost.start, a) && IsSamePoint(ghost.end, b)) ||
           (IsSamePoint(ghost.start, b) && IsSamePoint(ghost.end, a));
}

SceneObject& ShowCopy(const SceneObject& model) {
    SceneObject& copy = SceneObject::Copy(model, model.Parent());
    copy.SetActive(true);
    return copy;
}

void AnimateDashes(engine::Line& line, float widthFactor) {
    const float distance = GameUIBase::m_Instance->m_PlacementLineAnimSpeed * engine::Time::UnscaledNow();
    // Only the fraction matters for a repeating texture: a distance of 2.3 gives an offset of
    // -0.3. This also keeps the number small in a long session.
    line.m_TextureOffset = std::fmod(-distance, 1.0f);
    line.m_Width = widthFactor * ToolLines::DashedWidth();
}

}  // namespace

void TutorialHint::Show(bool shown) {
    // Rewinds the hint, so that it begins with its delay when it is shown again.
    if (!shown) m_Seconds = 0.0f;
    Object().SetActive(shown);
}

void TutorialHint::Advance(float seconds) {
    constexpr float RestSeconds = 0.5f;  // at the end, so that the player sees where the drag ends
    // With the default times a cycle lasts 0.5 + 0.75 + 0.5 = 1.75 seconds, and the remainder
    // carries over into the next.
    m_Seconds = std::fmod(m_Seconds + seconds, m_Delay + m_Time + RestSeconds);
    // The clamp yields 0 during the delay and 1 during the rest. With the defaults, 0.875 seconds
    // gives (0.875 - 0.5) / 0.75 = 0.5, half of the way before easing. m_Time must not be zero.
    const float fraction = Ease(m_EaseType, engine::Clamp01((m_Seconds - m_Delay) / m_Time));
    const Vector2 position = Lerp(m_StartPos, m_MoveToPos, fraction);
    GetTransform().SetPosition({position, GetTransform().Position().z});
    if (!m_Box) return;
    constexpr float MinDiagonal = 0.6f;  // in a smaller rectangle the dashes would run together
    if (Distance(m_StartPos, position) < MinDiagonal) return m_Box->m_Points.clear();
    m_Box->SetRectangle({m_StartPos, Depth}, {position, Depth});
    AnimateDashes(*m_Box, 1.0f);
}

void TutorialHints::UpdateManual() {
    constexpr float RingDegreesPerSecond = 60.0f;
    const float seconds = engine::Time::UnscaledFrameTime();
    // A pause passes zero seconds, which holds the hints in place. Dashes and the ring take their
    // phase from the clock and keep moving.
    for (TutorialHint* hint : Object().GetAllBelow<TutorialHint>())
        hint->Advance(m_IsPaused ? 0.0f : seconds);
    for (const GhostEdge& ghost : m_Edges) AnimateDashes(*ghost.line, 2.0f);
    m_JointRotationTransform->transform.SetAngle(RingDegreesPerSecond * engine::Time::UnscaledNow());
}

// Leaves the ghosts alone. LoadNextStage calls this before the stage's enter(), which can then
// show the hints it needs.
void TutorialHints::HideHints() {
    for (TutorialHint* hint : Object().GetAllBelow<TutorialHint>()) hint->Show(false);
    m_JointRotationTransform->SetActive(false);
}

void TutorialHints::AddJoint(Vector2 position) {
    m_Joints.push_back(&ShowCopy(*m_GhostJoint));
    m_Joints.back()->transform.SetPosition({position, Depth});
}

void TutorialHints::AddEdge(Vector2 start, Vector2 end) {
    auto* line = ShowCopy(*m_GhostEdge).Get<engine::Line>();
    line->m_Points = {{start, Depth}, {end, Depth}};
    m_Edges.push_back({start, end, line});
}

bool TutorialHints::HasGhostEdge(Vector2 a, Vector2 b) const {
    return std::ranges::any_of(m_Edges, [&](const GhostEdge& ghost) { return Connects(ghost, a, b); });
}

void TutorialHints::RemoveGhostJoint(Vector2 position) {
    const auto ghost = std::ranges::find_if(
        m_Joints, [&](const auto& joint) { return IsSamePoint(joint->transform.Position().XY(), position); });
    // Quite normal: CreatedNewEdge asks for both ends of each new edge, even where no ghost
    // stands.
    if (ghost == m_Joints.end()) return;
    (*ghost)->Destroy();
    // Erased at once, because CreatedNewEdge checks HasGhosts right after the removals.
    m_Joints.erase(ghost);
}

void TutorialHints::RemoveGhostEdge(Vector2 a, Vector2 b) {
    const auto ghost =
        std::ranges::find_if(m_Edges, [&](const GhostEdge& edge) { return Connects(edge, a, b); });
    if (ghost == m_Edges.end()) return;
    // Must come before the erase, which invalidates the iterator.
    ghost->line->Object().Destroy();
    m_Edges.erase(ghost);
}

FIELDS_OF(TutorialHint, m_StartPos, m_MoveToPos, m_Delay, m_Time, m_EaseType, Optional, m_Box)
FIELDS_OF(TutorialHints, m_SelectionBox, m_SelectionLeftHydro, m_SelectionRightHydro, m_MoveJointTween,
          m_MoveHydroSliderTween, m_JointRotationTransform, m_GhostJoint, m_GhostEdge)
