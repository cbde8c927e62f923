/*
 * Plans a chain of joints and edges along the traced arc, creates it in one go and then reveals it
 * joint by joint. Fill turns the arc into positions, PlanChain checks them without building
 * anything, and FillUsingPositions creates the chain with the new joints after the first one
 * hidden. m_FillBuffer holds the joints that are still to be shown, and UpdateFill takes one step
 * from it per FILL_STEP_SECONDS. A failure found while planning is just noted in m_PlayFillErrorFX
 * and m_FailureReason, and is reported after the last joint has been shown.
 */
#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/EdgeRules.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsNumbers.h"
#include "view/ScreenMessage.h"
#include "view/audio/BridgeAudio.h"
#include "view/audio/InterfaceAudio.h"

// The part of BridgeTrace that fills the arc with a chain of edges. If something is in the way, the chain is
// built up to there.

using engine::Vector3;

namespace {

void StopErrorFX() {
    if (!BridgeTrace::m_ErrorParticleSystem) return;
    BridgeTrace::m_ErrorParticleSystem->Stop();
    BridgeTrace::m_ErrorParticleSystem->Clear();
}

// A joint of the planned chain.
struct Link {
    Vector3 position;
    BridgeJoint* joint = nullptr;  // existing joint at that position, if any

    // `planned`: how many edges of the chain already end at this joint.
    EdgeEnd End(int planned) const {
        EdgeEnd end = joint ? EdgeEnd(*joint) : EdgeEnd(position);
        end.planned = planned;
        return end;
    }
};

// The chain that a fill will build, up to the first obstacle.
struct Chain {
    std::vector<Link> links;  // neighbours get connected by an edge
    std::optional<std::pair<Vector3, TraceFailureReason>> failure;
};

// Planned joints don't exist yet, so BridgeJoints can't take them into account; hence the second
// check against the chain itself, in XY. A distance of exactly NodeDiameter is still enough.
bool HasRoomFor(const Chain& chain, Vector3 position) {
    return BridgeJoints::CanCreateJointAtPosition(position, position, Bridge::m_BuildMaterialType) &&
           std::ranges::none_of(chain.links, [&](const Link& link) {
               return Distance(link.position.XY(), position.XY()) < GameSettings::NodeDiameter();
           });
}

std::optional<TraceFailureReason> FindChainFailureReason(const Chain& chain, const Link& next,
                                                         const RemainingBudget& left) {
    using enum TraceFailureReason;
    if (!next.joint && !HasRoomFor(chain, next.position)) return INVALID_LOCATION;
    if (chain.links.empty()) return std::nullopt;
    const Link& last = chain.links.back();
    // Both joints can exist only if there are just two positions, since PlanChain looks for joints
    // at the two ends.
    if (BridgeEdges::GetEdgeFromJoints(last.joint, next.joint)) return INVALID_LOCATION;
    // From the second edge on, the last joint already carries one planned edge that isn't built
    // yet, so it is passed along as 1 instead of 0.
    const char* key = FindEdgeFailureReason(last.End(chain.links.size() > 1 ? 1 : 0), next.End(0),
                                            Bridge::m_BuildMaterialType, left);
    if (!key) return std::nullopt;
    return std::string_view(key) == "UI_TOO_EXPENSIVE" ? OUT_OF_CASH : INVALID_LOCATION;
}

// Goes along the positions as if each edge were already built and paid. Only at the arc's two ends may the
// chain use a joint that exists; elsewhere, one that is in the way stops it.
Chain PlanChain(std::span<const Vector3> positions) {
    Chain chain;
    RemainingBudget left;
    for (const Vector3& position : positions) {
        // Compares addresses, not coordinates, so a position in the middle counts as such even if
        // it coincides with an end.
        const bool isOuter = &position == &positions.front() || &position == &positions.back();
        Link next{position, isOuter ? BridgeJoints::GetJointAtPoint(position.XY()) : nullptr};
        // The edge will end where the joint really is, so its length and price are measured from
        // there and not from the arc.
        if (next.joint) next.position = next.joint->Position();
        if (const auto reason = FindChainFailureReason(chain, next, left)) {
            chain.failure = {position, *reason};
            break;
        }
        if (!chain.links.empty())
            left.Spend(Bridge::m_BuildMaterialType, Distance(chain.links.back().position, next.position));
        chain.links.push_back(next);
    }
    // A single joint would have no edge, for example if the second position is blocked. The
    // failure is kept, so it still gets reported.
    if (chain.links.size() < 2) chain.links.clear();
    return chain;
}

}  // namespace

// CancelFill has to come first: CalculateFillPositions may already note a failure, which
// CancelFill would erase. True means that there were at least two positions, not that an edge was
// built.
bool BridgeTrace::Fill(float maxEdgeLength) {
    CancelFill();
    m_NextFillTimer = engine::Time::UnscaledNow() + FILL_STEP_SECONDS;
    const std::vector<Vector3> positions = CalculateFillPositions(maxEdgeLength);
    if (positions.size() < 2) return false;
    FillUsingPositions(positions);
    return true;
}

// With a length of 10 and a maxEdgeLength of 3, 4 edges are needed and the step is 2.5, which
// gives 5 positions. If the material is enough for just 2 edges, the step is min(3, 5) = 3, the
// positions lie at 0, 3 and 6, and the shortage is noted at 6.
std::vector<Vector3> BridgeTrace::CalculateFillPositions(float maxEdgeLength) {
    if (!m_ArcTracer || maxEdgeLength <= 0.0f) return {};
    const float length = m_ArcTracer->GetArcLength();
    // Rounds the length to centimetres, so that a rounding error doesn't cost another edge.
    const int needed = engine::ToInt(std::ceil(Utils::ApproximateFloat(length, 100.0f) / maxEdgeLength));
    const int left = Budget::GetMaterialLeft(Bridge::m_BuildMaterialType);
    const int count = left == Budget::UNLIMITED_MATERIAL_BUDGET ? needed : std::min(left, needed);
    const float step = count > 0 ? std::min(maxEdgeLength, length / static_cast<float>(count)) : 0.0f;

    std::vector<Vector3> positions;
    for (int i = 0; i <= count; i++)
        positions.emplace_back(m_ArcTracer->GetPointAtDistance(step * static_cast<float>(i)).XY());
    // A negative count leaves no positions, and then there is no place for the error.
    if (count < needed && !positions.empty())
        PlayErrorAtEndOfTrace(positions.back(), TraceFailureReason::OUT_OF_MATERIAL);
    return positions;
}

void BridgeTrace::FillUsingPositions(std::span<const Vector3> positions) {
    const Chain chain = PlanChain(positions);
    // Replaces a shortage of material noted before, because the chain ends at the obstacle first.
    if (chain.failure) PlayErrorAtEndOfTrace(chain.failure->first, chain.failure->second);
    m_FillMaterialType = Bridge::m_BuildMaterialType;
    BridgeActions::StartRecording();
    BridgeJoint* last = nullptr;
    for (const Link& link : chain.links) {
        BridgeJoint* joint = link.joint;
        if (!joint) {
            joint = BridgeJoints::CreateJoint(link.position, Utils::GenerateUniqueId());
            BridgeActions::Create(*joint);
        }
        if (last)
            BridgeActions::Create(
                *BridgeEdges::CreateEdgeWithPistonOrSpring(last, joint, m_FillMaterialType));
        m_FillBuffer.emplace_back(joint);
        // Hides only new joints after the first. Those that existed before stay visible, even at
        // the far end.
        joint->Object().SetActive(!last || link.joint);
        last = joint;
    }
    BridgeActions::FlushRecording();
}

// Plays nothing yet: it notes the reason and moves the particles into place. FillStepSilent starts
// them later.
void BridgeTrace::PlayErrorAtEndOfTrace(Vector3 position, TraceFailureReason reason) {
    m_PlayFillErrorFX = true;
    m_FailureReason = reason;
    if (m_ErrorParticleSystem) m_ErrorParticleSystem->GetTransform().SetPosition(position);
}

void BridgeTrace::DisplayMessageForFailure() {
    constexpr std::pair<TraceFailureReason, const char*> Keys[] = {
        {TraceFailureReason::OUT_OF_MATERIAL, "TRACE_OUT_OF_MATERIAL"},
        {TraceFailureReason::OUT_OF_CASH, "TRACE_OUT_OF_CASH"},
        {TraceFailureReason::INVALID_LOCATION, "TRACE_INVALID_LOCATION"}};
    // The buffer is empty here only if no edge was built, as each step leaves at least the joint
    // at the end of its edge.
    for (const auto& [reason, key] : Keys)
        if (reason == m_FailureReason)
            ScreenMessage::ShowFailureReason(Localize::Get(key), FAILURE_REASON_DISPLAY_SECONDS,
                                             m_FillBuffer.empty());
}

void BridgeTrace::UpdateFill() {
    if (engine::Time::UnscaledNow() < m_NextFillTimer) return;
    if (!FillStepSilent()) return m_FillBuffer.clear();
    if (IsFilling()) BridgeAudio::PlayCreateEdge(m_FillMaterialType);
    m_NextFillTimer = engine::Time::UnscaledNow() + FILL_STEP_SECONDS;
}

// Shows the next joint. An edge becomes visible by itself as soon as both of its joints are.
bool BridgeTrace::FillStepSilent() {
    if (IsFilling()) {
        for (const BridgeJoint* joint : {m_FillBuffer[0].Get(), m_FillBuffer[1].Get()})
            if (joint) joint->Object().SetActive(true);
        // The second joint stays in the buffer, because the next edge begins there. IsFilling must
        // therefore be true only while there are two entries.
        m_FillBuffer.pop_front();
        return true;
    }
    // Resets the flag while reading it, so that further calls don't report the same failure again.
    if (std::exchange(m_PlayFillErrorFX, false)) {
        InterfaceAudio::PlayErrorBeep();
        if (m_ErrorParticleSystem) m_ErrorParticleSystem->Play();
        DisplayMessageForFailure();
    }
    return false;
}

// Joints that are still hidden stay hidden, so a chain that is to be kept has to go through
// ShowWholeFill first.
void BridgeTrace::CancelFill() {
    StopErrorFX();
    m_PlayFillErrorFX = false;
    m_FillBuffer.clear();
}

// Leaves a noted failure pending, so the next UpdateFill can still report it.
// CompleteFillingInstantly drops it.
void BridgeTrace::ShowWholeFill() {
    if (!IsFilling()) return;
    while (IsFilling()) FillStepSilent();
    BridgeEdges::UpdateManual();
    Budget::UpdateManual();
}

void BridgeTrace::CompleteFillingInstantly() {
    ShowWholeFill();
    CancelFill();
}
