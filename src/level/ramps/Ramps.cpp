/*
 * Turns ramps into records and records back into ramps, for saving, undo and copies alike. When a
 * level is loaded, each record first has to fit into a size quota, then pass a check of its
 * values, and only then is a ramp created and filled from it. ApplyProxyToRamp does the filling
 * and can also be used on a ramp that already exists. Records carry the undo guid of their ramp,
 * by which the ramp can be found again later.
 */
#include "level/ramps/Ramps.h"

#include "foundation/Prefabs.h"
#include "level/SandboxItem.h"

namespace {

bool IsIntact(const RampProxy& proxy) {
    // The kind is a plain number in the record and is cast to the enum later, so its range is
    // checked here. Values above Linear are refused, so a kind added after it needs a new limit.
    const bool isKnownKind =
        proxy.m_SplineType >= 0 && proxy.m_SplineType <= static_cast<int>(engine::SplineKind::Linear);
    return proxy.m_ControlPoints.size() >= 2 && IsSane(proxy.m_ControlPoints) &&
           IsSane(engine::Vector3(proxy.m_Pos, 0.0f)) && IsSane(proxy.m_Height) && isKnownKind;
}

// Estimates the number of segments of a ramp from the straight lines between its control points.
float EstimateSegments(const std::vector<engine::Vector2>& points) {
    // Runs before IsIntact has seen the points, so the list may be empty or have a single point.
    // The length is then 0.
    float length = 0.0f;
    for (size_t i = 1; i < points.size(); i++) length += Distance(points[i - 1], points[i]);
    return static_cast<float>(Ramp::SegmentsFor(length));
}

}  // namespace

Ramp* Ramps::CreateRamp(engine::Vector3 pos, engine::Quaternion rot) {
    return Create(Prefabs::Instance().m_Ramp, pos, rot);
}

RampProxy Ramps::MakeProxy(const Ramp& ramp) {
    return {.m_Pos = ramp.GetTransform().Position().XY(),
            .m_ControlPoints = ramp.GetControlPointPositions(),
            .m_Height = ramp.m_Height,
            .m_NumSegments = ramp.m_NumSegments,
            .m_SplineType = static_cast<int32_t>(ramp.m_SplineType),
            .m_FlippedVertical = ramp.m_FlippedVertical,
            .m_FlippedHorizontal = ramp.m_FlippedHorizontal,
            .m_HideLegs = ramp.m_HideLegs,
            .m_Solid = ramp.m_Solid,
            .m_LinePoints = ramp.GetLinePoints(),
            .m_UndoGuid = ramp.m_SandboxItem->m_UndoGuid};
}

void Ramps::MaybeUpdateLinePoints(RampProxy& proxy) {
    const auto isSource = [&](const Ramp& ramp) {
        return ramp.m_SandboxItem->m_UndoGuid == proxy.m_UndoGuid;
    };
    if (const Ramp* ramp = FindActive(isSource)) proxy.m_LinePoints = ramp->GetLinePoints();
}

Ramp* Ramps::CreateRampFromProxy(const RampProxy& proxy) {
    // Checked before anything is created, so a refused record leaves no half-built ramp behind.
    if (!AcceptRecord(IsIntact(proxy), "ramp")) return nullptr;
    Ramp* ramp = CreateRamp({proxy.m_Pos, 0.0f}, {});
    if (ramp) ApplyProxyToRamp(*ramp, proxy);
    return ramp;
}

// Ignores the record's number of segments and derives it from the length.
void Ramps::ApplyProxyToRamp(Ramp& ramp, const RampProxy& proxy) {
    std::vector<engine::Vector2> points = proxy.m_ControlPoints;
    // Makes the ramp run from left to right. Points with x of 5, 2, 0 become 0, 2, 5.
    if (!points.empty() && points.front().x > points.back().x) std::ranges::reverse(points);
    ramp.SetSplineType(static_cast<engine::SplineKind>(proxy.m_SplineType));
    ramp.SetControlPoints(points);
    ramp.m_FlippedVertical = proxy.m_FlippedVertical;
    ramp.m_FlippedHorizontal = proxy.m_FlippedHorizontal;
    ramp.m_HideLegs = proxy.m_HideLegs;
    ramp.m_Height = proxy.m_Height;
    ramp.m_Solid = proxy.m_Solid;
    // Has to follow SetControlPoints, which determines the length, and precede RefreshMesh, which
    // would otherwise show the old number of segments.
    ramp.RecalulateNumSegments();
    ramp.RefreshMesh();
}

void Ramps::Deserialize(const std::vector<RampProxy>& proxies) {
    SizeQuota segments("ramps", 40.0f, 10.0f * Ramp::MaxSegments);
    // A record that exceeds the quota is skipped and the loop goes on with the next one. A record
    // that IsIntact refuses has already used up its share.
    for (const RampProxy& proxy : proxies)
        if (segments.TryUse(EstimateSegments(proxy.m_ControlPoints))) CreateRampFromProxy(proxy);
}
