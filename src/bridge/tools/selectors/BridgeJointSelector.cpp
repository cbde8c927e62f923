/*
 * Shows, places and changes the number at one end of an edge. The part itself is stored in the
 * edge, so a selector only reads and writes it through Part and then updates its icons to match.
 * Placement has two stages: UpdateTransform puts the selector at a standard distance from its
 * joint, and ResolveOverlap pushes it further along the edge when it appears on top of something
 * else. Highlighting and fading follow from the joint that has the focus in the placement and
 * movement tools.
 */
#include "bridge/tools/selectors/BridgeJointSelector.h"

#include <algorithm>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Screen.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/scene/Visibility.h"
#include "game/build/GameStateBuild.h"
#include "input/GameInput.h"
#include "level/Sandbox.h"
#include "level/SandboxSettings.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"
#include "view/audio/InterfaceAudio.h"

using engine::Vector3;

FIELDS_OF(BridgeJointSelector, m_Num1, m_Num2, m_Num3, m_Lock, m_Highlight)

namespace {

bool HasThreeParts() {
    return SandboxSettings::m_HydraulicControllerEnabled && SandboxSettings::m_ThreeWaySplitJointsEnabled;
}

SplitJointPart Unexpected(SplitJointPart part) {
    engine::LogWarning("Unexpected SplitJointPart");
    return part;
}

// A finger has to come so near that it can hit a number and not its neighbour.
bool ViewShowsNumbers() {
    constexpr float Diameter = 0.46f;  // of a number, in metres
    const float size = Cameras::GetOrthographicSize();
    // The orthographic size is half the height of the view in metres. On a screen 1080 pixels high
    // with a size of 5, a number is 0.46 * 1080 / 10, or about 50 pixels wide.
    const float pixels = Diameter * static_cast<float>(engine::Screen::Height()) / (2.0f * size);
    return GameStateManager::GetState() == GameState::BUILD && !GameStateBuild::m_CameraInTransition &&
           size < GameSettings::MaxOrthographicSizeToShowSplitJointNumbers() &&
           pixels >= Utils::GetTouchRadius();
}

}  // namespace

void BridgeJointSelector::Destroyed() {
    // The registry holds plain pointers, so a selector that stayed in it would dangle.
    std::erase(BridgeJointSelectors::m_Selectors, this);
}

BridgeJoint* BridgeJointSelector::GetAssociatedJoint() const {
    if (!m_Edge) return nullptr;
    return m_Side == BridgeJointSelectorSide::A ? m_Edge->m_JointA : m_Edge->m_JointB;
}

// Returns a reference into the edge, so assigning to it changes the bridge itself. The edge must
// exist, which callers check first, mostly through GetAssociatedJoint.
SplitJointPart& BridgeJointSelector::Part() const {
    ASSERT(m_Edge);
    return m_Side == BridgeJointSelectorSide::A ? m_Edge->m_JointAPart : m_Edge->m_JointBPart;
}

bool BridgeJointSelector::HasSplitJoint() const {
    const BridgeJoint* joint = GetAssociatedJoint();
    return joint && joint->IsActive() && joint->m_IsSplit;
}

bool BridgeJointSelector::IsVisible() const {
    if (!HasSplitJoint()) return false;
    // In the hover experiment the present state is the answer, so RefreshVisibility doesn't undo
    // what the experiment has shown or hidden. A selector whose joint is no longer split is hidden
    // in both modes.
    return BridgeJointSelectors::m_DebugSplitJointHoverTest ? Object().IsActiveInTree() : ViewShowsNumbers();
}

void BridgeJointSelector::RefreshVisibility() {
    SetShown(IsVisible());
}

void BridgeJointSelector::SetShown(bool shown) {
    // Has to be read before SetActive. Overlaps are resolved only on the change from hidden to
    // shown, so repeated calls with true don't push the selector further along.
    const bool appears = shown && !Object().IsActive();
    Object().SetActive(shown);
    if (!appears) return;
    GetTransform().SetRotation({});
    ResolveOverlap();
    m_OverlapResolved = true;
}

void BridgeJointSelector::RefreshNumber() {
    const BridgeJoint* joint = GetAssociatedJoint();
    if (!joint) return;
    // The four conditions exclude each other, so one icon at most is visible. Part A shows the
    // lock at an anchor and the 1 elsewhere.
    SetVisible(m_Lock, Part() == SplitJointPart::A && joint->m_IsAnchor);
    SetVisible(m_Num1, Part() == SplitJointPart::A && !joint->m_IsAnchor);
    SetVisible(m_Num2, Part() == SplitJointPart::B);
    SetVisible(m_Num3, Part() == SplitJointPart::C);
}

void BridgeJointSelector::UpdateTransform() {
    const BridgeJoint* joint = GetAssociatedJoint();
    if (!joint) return;
    GetTransform().SetPositionAndRotation(CalculatePosition(*joint), {});
    GetTransform().SetLocalScale(CalculateLocalScale());
}

Vector3 BridgeJointSelector::CalculatePosition(const BridgeJoint& joint) const {
    constexpr float DefaultDistance = 0.5f, MinLengthForTwo = 1.3f;
    // The edge can be used without a check, because the caller got the joint from it.
    const float length = m_Edge->GetLength();
    const float quarter = GetTransform().LocalScale().x / 4.0f;
    float distance = DefaultDistance;
    if (m_Edge->GetNumActiveJointSelectors() == 1) {
        // A lone selector goes to the middle if the edge is too short for the default distance. On
        // road, with a scale of 0.6, that is when less than 0.15 + 0.5 = 0.65 m remains beside the
        // node's diameter.
        if (length - GameSettings::NodeDiameter() < quarter + DefaultDistance) distance = length / 2.0f;
    } else if (length < MinLengthForTwo) {
        // Keeps the two selectors half their scale apart around the middle. On a road edge of 1 m
        // each sits 0.5 - 0.15 = 0.35 m from its joint, which leaves 0.3 m between them. At 1.3 m
        // the formula gives the default 0.5 m, so road selectors don't jump there.
        distance = length / 2.0f - quarter;
    }
    return (joint.Position() + CalculateDirection(joint) * distance).XY();
}

Vector3 BridgeJointSelector::CalculateDirection(const BridgeJoint& joint) const {
    const BridgeJoint* other = m_Edge->OtherJoint(&joint);
    // Without a joint at the other end the direction is zero, which leaves the selector on its own
    // joint.
    return other ? (other->Position() - joint.Position()).Normalized() : Vector3();
}

Vector3 BridgeJointSelector::CalculateLocalScale() const {
    return m_Edge->IsRoad() ? BridgeJointSelectors::SCALE_ROAD : BridgeJointSelectors::SCALE_NONROAD;
}

void BridgeJointSelector::ResolveOverlap() {
    constexpr float Step = 0.01f, Margin = 0.05f;
    constexpr float MaxDistance = 50.0f;  // limits the loop: an edge in a damaged file can be 1000 km long
    const BridgeJoint* joint = GetAssociatedJoint();
    const float threshold = GetTransform().LocalScale().x / 2.0f;
    const auto overlaps = [&] {
        return BridgeJointSelectors::SelectorOverlapsOtherSelectors(*this, threshold);
    };
    if (!joint || !overlaps()) return;
    const float length = m_Edge->GetLength();
    // Such a short edge has no room to move in, so the overlap stays.
    if (threshold > length - GameSettings::NodeDiameter()) return;

    // With two selectors each keeps to its own half, so that they can't pass each other. On an
    // edge of 2 m the limit is 1 - 0.05 = 0.95 m.
    const float end = (m_Edge->GetNumActiveJointSelectors() == 1 ? length : length / 2.0f) - Margin;
    const float limit = std::min(end, MaxDistance);
    float distance = Distance(joint->Position(), GetTransform().Position());
    do {
        distance = engine::Clamp(distance + Step, 0.0f, limit);
        GetTransform().SetPosition((joint->Position() + CalculateDirection(*joint) * distance).XY());
    } while (distance < limit && overlaps());
}

// The select tool calls this on release, when nothing must change.
void BridgeJointSelector::Cycle(bool forward) {
    if (GameInput::JustReleased(BindingType::DRAW_BUILD_PAN)) return;
    if (forward)
        CycleToNext();
    else
        CycleToPrev();
    Sandbox::OnBridgeChanged();
}

void BridgeJointSelector::CycleToNext() {
    ChangePart(GetNextSplitJointPart(Part()));
}

void BridgeJointSelector::CycleToPrev() {
    ChangePart(GetPrevSplitJointPart(Part()));
}

void BridgeJointSelector::ChangePart(SplitJointPart part) {
    // The part is stored first, because the number and the sound are both chosen by reading it
    // back.
    Part() = part;
    RefreshNumber();
    PlaySplitJointSelectorChangedAudio();
}

SplitJointPart BridgeJointSelector::GetNextSplitJointPart(SplitJointPart part) {
    if (part == SplitJointPart::A) return SplitJointPart::B;
    // The cycle is A, B, C, A with three parts and A, B, A with two. A part C that was set earlier
    // still leads back to A when three parts are switched off.
    if (part == SplitJointPart::B) return HasThreeParts() ? SplitJointPart::C : SplitJointPart::A;
    return part == SplitJointPart::C ? SplitJointPart::A : Unexpected(part);
}

SplitJointPart BridgeJointSelector::GetPrevSplitJointPart(SplitJointPart part) {
    if (part == SplitJointPart::A) return HasThreeParts() ? SplitJointPart::C : SplitJointPart::B;
    if (part == SplitJointPart::B) return SplitJointPart::A;
    return part == SplitJointPart::C ? SplitJointPart::B : Unexpected(part);
}

void BridgeJointSelector::PlaySplitJointSelectorChangedAudio() const {
    const bool isLocked = Part() == SplitJointPart::A && GetAssociatedJoint()->m_IsAnchor;
    InterfaceAudio::Play(isLocked ? "ui_build_splitJoint_change_locked" : "ui_build_splitJoint_change");
}

void BridgeJointSelector::DrawOnTop() {
    // Resets the others as well, so the numbers of one selector at a time are on top.
    for (BridgeJointSelector* selector : BridgeJointSelectors::m_Selectors)
        selector->SetSortOrder(selector == this ? TOP_SORT_ORDER : DEFAULT_SORT_ORDER);
}

void BridgeJointSelector::SetSortOrder(int order) {
    for (engine::SpriteRenderer* number : {m_Num1.Get(), m_Num2.Get(), m_Num3.Get()})
        if (number) number->m_SortingOrder = order;
}

void BridgeJointSelector::UpdateHighlightState() {
    const BridgeJoint* focus = GetBridgeJointWithFocus();
    const bool hasSplitFocus = focus && focus->m_IsSplit;
    const bool isOwn = hasSplitFocus && focus == GetAssociatedJoint();
    if (isOwn)
        HighlightOn();
    else
        HighlightOff();
    // Fading needs a split joint in focus that isn't this one's. With no focus, or focus on an
    // ordinary joint, the selectors are neither highlighted nor faded.
    if (hasSplitFocus && !isOwn)
        Duck();
    else
        UnDuck();
}

BridgeJoint* BridgeJointSelector::GetBridgeJointWithFocus() {
    // The joint under the pointer comes before the selected one, and that before the one being
    // moved.
    if (BridgeJointPlacement::m_HoverJoint) return BridgeJointPlacement::m_HoverJoint;
    if (BridgeJointPlacement::m_SelectedJoint) return BridgeJointPlacement::m_SelectedJoint;
    return BridgeJointMovement::m_SelectedJoint;
}

void BridgeJointSelector::HighlightOn() {
    SetVisible(m_Highlight, true);
}

void BridgeJointSelector::HighlightOff() {
    SetVisible(m_Highlight, false);
}

void BridgeJointSelector::SetIconsAlpha(float alpha) {
    // GetUnderPos reads this flag to prefer bright selectors, so it has to change together with
    // the alpha.
    m_IsDucked = alpha < 1.0f;
    for (engine::SpriteRenderer* icon : {m_Num1.Get(), m_Num2.Get(), m_Num3.Get(), m_Lock.Get()})
        if (icon) icon->m_Color.a = alpha;
}
