#include "bridge/tools/placement/AutomaticTriangles.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/core/Time.h"
#include "foundation/Lives.h"
#include "ui/build/help/Tips.h"

using engine::Vector3;

namespace {

constexpr const char* Explanation = "UI_TRIANGLES_CLOSE";

// When the edges stop glowing, by guid, because a run replaces all edges.
OfLevel<std::map<std::string, float>> LitUntil{};
OfLevel<float> AllDarkFrom{0.0f};
OfLevel<int> TimesErased{0};

bool CameByItself(const BridgeEdge* edge) {
    return LitUntil.contains(edge->m_Guid);
}

// Whether the edge leads down from an anchor or continues a straight line downwards. An edge that just hangs,
// for example from a balloon, is only pulled and needs no triangles.
bool GoesStraightDown(const BridgeJoint& start, Vector3 end) {
    const Vector3 way = end - start.Position();
    if (-way.y <= std::fabs(way.x)) return false;
    constexpr float StraightCosine = 0.95f;
    return start.m_IsAnchor || std::ranges::any_of(BridgeEdges::m_Edges, [&](const BridgeEdge* edge) {
               if (!edge->IsActive() || !edge->HasJoint(&start)) return false;
               const Vector3 before = start.Position() - edge->OtherJoint(&start)->Position();
               return Dot(before.Normalized(), way.Normalized()) > StraightCosine;
           });
}

}  // namespace

void AutomaticTriangles::NoteClosed(const BridgeEdge& edge) {
    constexpr float Seconds = 1.5f;
    LitUntil[edge.m_Guid] = AllDarkFrom = engine::Time::UnscaledNow() + Seconds;
}

bool AutomaticTriangles::LightsUp(const BridgeEdge& edge) {
    const float now = engine::Time::UnscaledNow();
    if (now >= AllDarkFrom) return false;
    const auto closed = LitUntil.find(edge.m_Guid);
    return closed != LitUntil.end() && now < closed->second;
}

// Explains them when they come for the first time, and once more where they are useless.
void AutomaticTriangles::ExplainAfterDrawing(const BridgeJoint& start, Vector3 end) {
    Tips::SayOnce(Explanation);
    if (GoesStraightDown(start, end)) Tips::SayOnceMore(Explanation);
}

// Explains them again when nothing else is erased for the second time in a level.
void AutomaticTriangles::ExplainWhileErasing(const std::vector<engine::Ref<BridgeEdge>>& erased) {
    if (erased.empty() || !std::ranges::all_of(erased, CameByItself)) return;
    TimesErased += 1;
    if (TimesErased == 2) Tips::SayOnceMore(Explanation);
}
