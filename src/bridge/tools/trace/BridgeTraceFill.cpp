#include <algorithm>
#include <cmath>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsNumbers.h"
#include "game/GameSettings.h"
#include "ui/GameUI.h"
#include "view/audio/BridgeAudio.h"
#include "view/audio/InterfaceAudio.h"

// Filling the arc with a chain of edges. A chain that stops short is kept as far as it came.

using engine::Vector3;

namespace {

// Shown once the chain has appeared up to there.
void PlayErrorAtEndOfTrace(Vector3 position, TraceFailureReason reason) {
    BridgeTrace::m_PlayFillErrorFX = true;
    BridgeTrace::m_FailureReason = reason;
    if (BridgeTrace::m_ErrorParticleSystem)
        BridgeTrace::m_ErrorParticleSystem->GetTransform().SetPosition(position);
}

void StopErrorFX() {
    if (!BridgeTrace::m_ErrorParticleSystem) return;
    BridgeTrace::m_ErrorParticleSystem->Stop();
    BridgeTrace::m_ErrorParticleSystem->Clear();
}

void DisplayMessageForFailure(TraceFailureReason reason) {
    constexpr std::pair<TraceFailureReason, const char*> Keys[] = {
        {TraceFailureReason::OUT_OF_MATERIAL, "TRACE_OUT_OF_MATERIAL"},
        {TraceFailureReason::OUT_OF_CASH, "TRACE_OUT_OF_CASH"},
        {TraceFailureReason::INVALID_LOCATION, "TRACE_INVALID_LOCATION"}};
    for (const auto& [own, key] : Keys)
        if (own == reason)
            GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER, Localize::Get(key),
                                BridgeTrace::FAILURE_REASON_DISPLAY_SECONDS);
}

void AddJointToFillBuffer(BridgeJoint& joint, bool disable) {
    BridgeTrace::m_FillBuffer.emplace_back(&joint);
    joint.Object().SetActive(!disable);
}

// They are hidden, so the bridge's own tests don't see them.
bool PosOverlapsWithFillBufferJoints(Vector3 position, float threshold) {
    const auto& joints = BridgeTrace::m_FillBuffer;
    return std::ranges::any_of(joints, [&](const BridgeJoint* joint) {
        return Distance(joint->Position().XY(), position.XY()) < threshold;
    });
}

BridgeJoint* TryCreateJoint(Vector3 position, Vector3 source) {
    if (BridgeJoints::CanCreateJointAtPosition(position, source, Bridge::m_BuildMaterialType) &&
        !PosOverlapsWithFillBufferJoints(position, GameSettings::NodeDiameter()))
        return BridgeJoints::CreateJoint(position, Utils::GenerateUniqueId());
    PlayErrorAtEndOfTrace(position, TraceFailureReason::INVALID_LOCATION);
    return nullptr;
}

BridgeEdge* TryCreateEdge(BridgeJoint& from, BridgeJoint& to) {
    const BridgeMaterialType material = Bridge::m_BuildMaterialType;
    const bool isTaken = BridgeEdges::GetEdgeFromJoints(&from, &to) != nullptr;
    if (!isTaken && BridgeEdges::CanFormEdgeBetweenJoints(nullptr, &from, &to, material))
        return BridgeEdges::CreateEdgeWithPistonOrSpring(&from, &to, material);
    const bool isCash =
        !isTaken && !Budget::CanAffordEdge(Distance(from.Position(), to.Position()), material);
    PlayErrorAtEndOfTrace(to.Position(),
                          isCash ? TraceFailureReason::OUT_OF_CASH : TraceFailureReason::INVALID_LOCATION);
    return nullptr;
}

// Gives the chain's new end, or none when it stops here. A joint is recorded only with its edge, or redo
// would bring back one that was never there.
BridgeJoint* ExtendChain(BridgeJoint& previous, Vector3 position, BridgeJoint* existing) {
    BridgeJoint* next = existing ? existing : TryCreateJoint(position, previous.Position());
    if (!next) return nullptr;
    const BridgeEdge* edge = TryCreateEdge(previous, *next);
    if (!edge) {
        if (!existing) next->Destroy();
        return nullptr;
    }
    if (!existing) BridgeActions::Create(*next);
    BridgeActions::Create(*edge);
    Budget::AdjustBudgetForAddedEdge(*edge);
    AddJointToFillBuffer(*next, !existing);
    return next;
}

}  // namespace

bool BridgeTrace::Fill(float maxEdgeLength) {
    m_FillBuffer.clear();
    StopErrorFX();
    m_NextFillTimer = engine::Time::UnscaledNow() + FILL_STEP_SECONDS;
    m_PlayFillErrorFX = false;
    const std::vector<Vector3> positions = CalculateFillPositions(maxEdgeLength);
    if (positions.size() < 2) return false;
    FillUsingPositions(positions);
    return true;
}

std::vector<Vector3> BridgeTrace::CalculateFillPositions(float maxEdgeLength) {
    if (!m_ArcTracer || maxEdgeLength <= 0.0f) return {};
    const float length = m_ArcTracer->GetArcLength();
    const int needed = engine::ToInt(std::ceil(Utils::ApproximateFloat(length, 100.0f) / maxEdgeLength));
    const int left = Budget::GetMaterialLeft(Bridge::m_BuildMaterialType);
    const int count = left == Budget::UNLIMITED_MATERIAL_BUDGET ? needed : std::min(left, needed);
    const float step = count > 0 ? std::min(maxEdgeLength, length / static_cast<float>(count)) : 0.0f;

    std::vector<Vector3> positions;
    for (int i = 0; i <= count; i++)
        positions.emplace_back(m_ArcTracer->GetPointAtDistance(step * static_cast<float>(i)).XY());
    if (count < needed && !positions.empty())
        PlayErrorAtEndOfTrace(positions.back(), TraceFailureReason::OUT_OF_MATERIAL);
    return positions;
}

void BridgeTrace::FillUsingPositions(std::span<const Vector3> positions) {
    BridgeJoint* existingStart = BridgeJoints::GetJointAtPoint(positions.front().XY());
    BridgeJoint* existingEnd = BridgeJoints::GetJointAtPoint(positions.back().XY());
    m_FillMaterialType = Bridge::m_BuildMaterialType;
    BridgeJoint* start = existingStart ? existingStart : TryCreateJoint(positions.front(), positions.front());
    if (!start) return;

    BridgeActions::StartRecording();
    if (!existingStart) BridgeActions::Create(*start);
    AddJointToFillBuffer(*start, false);
    BridgeJoint* end = start;
    for (size_t i = 1; end && i < positions.size(); i++)
        end = ExtendChain(*end, positions[i], i + 1 == positions.size() ? existingEnd : nullptr);

    if (existingStart || !BridgeJoints::IsOrphanedJoint(*start)) return BridgeActions::FlushRecording();
    BridgeActions::CancelRecording();
    start->Destroy();
}

void BridgeTrace::UpdateFill() {
    if (engine::Time::UnscaledNow() < m_NextFillTimer) return;
    if (!FillStepSilent()) return m_FillBuffer.clear();
    if (IsFilling()) BridgeAudio::PlayCreateEdge(m_FillMaterialType);
    m_NextFillTimer = engine::Time::UnscaledNow() + FILL_STEP_SECONDS;
}

// An edge shows itself once both its joints do.
bool BridgeTrace::FillStepSilent() {
    if (IsFilling()) {
        for (const BridgeJoint* joint : {m_FillBuffer[0].Get(), m_FillBuffer[1].Get()})
            if (joint) joint->Object().SetActive(true);
        m_FillBuffer.pop_front();
        return true;
    }
    if (std::exchange(m_PlayFillErrorFX, false)) {
        InterfaceAudio::PlayErrorBeep();
        if (m_ErrorParticleSystem) m_ErrorParticleSystem->Play();
        DisplayMessageForFailure(m_FailureReason);
    }
    return false;
}

void BridgeTrace::ShowWholeFill() {
    if (!IsFilling()) return;
    while (IsFilling()) FillStepSilent();
    BridgeEdges::UpdateManual();
    Budget::UpdateManual();
}

void BridgeTrace::CompleteFillingInstantly() {
    m_PlayFillErrorFX = false;
    ShowWholeFill();
    m_FillBuffer.clear();
}
