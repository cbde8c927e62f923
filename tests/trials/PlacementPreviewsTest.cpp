/*
 * Draws random strokes and holds each preview to its word: what is shown while the button is still
 * down is noted, then compared with the bridge after the release. A case opens a level, changes
 * settings every five strokes, and passes each stroke through AnyEnd, PreviewedPieces and
 * ExpectAsPreviewed. Changes are found in two stages: sets of edge pointers tell which edges came
 * and went, and these become pieces, which are compared by place and material. Settings and
 * budgets are global, so they carry over from one stroke to the next.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "bridge/BridgeMaterials.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rect.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Interface.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "view/Cameras.h"

using namespace engine::Driver;
using engine::Vector2;
using Pen = BridgeJointPlacement;

namespace {

// An edge by its ends and its material. Edges are equal whichever end comes first, and to within 5 mm.
struct Piece {
    Vector2 a, b;
    BridgeMaterialType material;

    // Coordinates are counted in steps of 5 mm, so 1.001 and 1.002 both become 200. Putting the
    // smaller end first makes a piece drawn from left to right equal to the same one drawn from
    // right to left.
    auto Key() const {
        const auto round = [](float value) { return engine::RoundToInt(value * 200.0f); };
        const std::pair one(round(a.x), round(a.y)), other(round(b.x), round(b.y));
        return std::tuple(std::min(one, other), std::max(one, other), static_cast<int>(material));
    }
    bool operator<(const Piece& other) const { return Key() < other.Key(); }
    float Cost() const { return Distance(a, b) * BridgeMaterials::GetMaterial(material)->m_PricePerMeter; }
};
using Pieces = std::multiset<Piece>;

using Edges = std::set<const BridgeEdge*>;

// Collects identities, not places: an edge that was removed and built again elsewhere in memory
// counts as one lost and one added. Inactive edges are left out.
Edges EdgesOfBridge() {
    Edges edges;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive()) edges.insert(edge);
    return edges;
}

// Both lists must be sorted by their own order, as sets are. In a multiset each copy counts: two
// equal pieces less one leave one.
template <class List>
List Difference(const List& more, const List& less) {
    List rest;
    std::set_difference(more.begin(), more.end(), less.begin(), less.end(), std::inserter(rest, rest.end()));
    return rest;
}

// Reads the joints through the pointers at the time of the call, so even edges that have left the
// bridge must still exist then.
Pieces PiecesOf(const Edges& edges) {
    Pieces pieces;
    for (const BridgeEdge* edge : edges)
        pieces.insert(
            {edge->m_JointA->Position().XY(), edge->m_JointB->Position().XY(), edge->GetMaterialType()});
    return pieces;
}

float CostOf(const Pieces& pieces) {
    float cost = 0.0f;
    for (const Piece& piece : pieces) cost += piece.Cost();
    return cost;
}

std::string Text(Vector2 point) {
    return "(" + std::to_string(point.x) + ", " + std::to_string(point.y) + ")";
}

// Each piece begins with a space, so that the text can directly follow a label such as "missing:".
std::string Text(const Pieces& pieces) {
    std::string text;
    for (const Piece& piece : pieces)
        text += " " + BridgeMaterials::GetMaterialDisplayName(piece.material) + " " + Text(piece.a) + "-" +
                Text(piece.b);
    return text.empty() ? " nothing" : text;
}

// Draws all kinds of strokes in all levels of the campaign. What the preview shows just before the release
// has to come true: these new pieces at this price, as one step of undo, or the reason why nothing comes.
class PlacementPreviews : public EmptyLevel {
  protected:
    // Begins with the set-up of Game instead of that of EmptyLevel, as each case opens a level
    // itself. Auto-draw stays off except while WaitForAutoDraw runs.
    void SetUp() override {
        Game::SetUp();
        Profile::m_PlayedTutorial = Profile::m_SeenHydraulicsTutorial = true;
        Profile::m_AutoDrawEnabled = false;
        Profile::m_PipOption = PipOption::Off;
    }

    size_t Below(size_t count) { return random->Below(count); }
    float RandomWithin(float range) { return random->Next() * range; }
    // Returns a reference into the list, which must not be empty.
    template <class List>
    auto& Any(List& list) {
        return list[Below(std::size(list))];
    }

    void OpenAnyLevel() {
        const auto& levels = Below(3) ? CampaignWorlds::m_AllLevels : CampaignWorlds::m_AllChallengeLevels;
        const std::string file = Any(levels)->m_Filename, name = file.substr(0, file.rfind('.'));
        levelName = name;
        Below(4) ? OpenLevelWithBridge(name) : OpenLevel(name);
        // The setting and the visible grid get the same value, so that they can't disagree.
        GameUI::m_Grid->SetActive(Profile::m_GridEnabled = Below(2) == 0);
        RunFrames(2);
    }

    // With a bridge that costs $10,000, the tight cash budget is 5,000 to 5,399. Twice that leaves
    // 0 to 798 for new pieces.
    void ChooseSettings() {
        UseFinger(Below(4) == 0);
        Profile::m_AutoTriangulateEnabled = Below(3) > 0;
        Profile::m_EdgeBisectEnabled = Below(4) > 0;
        Bridge::m_BuildMaterialType = static_cast<BridgeMaterialType>(1 + Below(7));
        if (Bridge::m_BuildMaterialType == BUNGINE_ROPE) Bridge::m_BuildMaterialType = SPRING;
        if (Below(4) > 0) Budget::Init();
        // Sometimes $800 are left at most, as players may spend twice the budget.
        if (Below(4) == 0)
            Budget::m_CashBudget =
                engine::RoundToInt(Budget::m_BridgeCost / 2.0f + static_cast<float>(Below(400)));
        // Both kinds of road draw on one budget, so the pieces of both have to be counted.
        Limit(Budget::m_RoadBudget, {ROAD, REINFORCED_ROAD});
        Limit(Budget::m_WoodBudget, {WOOD});
        Limit(Budget::m_SteelBudget, {STEEL});
    }

    // Needs at least one active joint. The vector of pointers ends with this call, but the joint
    // that is returned belongs to the bridge.
    BridgeJoint& AnyJoint() {
        std::vector<BridgeJoint*> joints;
        for (BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive()) joints.push_back(joint);
        return *Any(joints);
    }

    // Clears the old line even when no new one follows, so an arc serves one group of five strokes
    // at most. Tracing is on only for the drag.
    void MaybePlaceArc() {
        BridgeTrace::ClearTraceLine();
        if (Below(4) > 0) return;
        const Vector2 start = AnyJoint().Position().XY();
        LookAt(start, 12.0f);
        BridgeTrace::TurnOnTracing();
        Drag(start, start + Vector2(RandomWithin(6.0f), RandomWithin(3.0f)));
        BridgeTrace::TurnOffTracing();
        RunFrames();
    }

    // Sometimes leaves three pieces of these materials at most.
    void Limit(int32_t& budget, const std::set<BridgeMaterialType>& materials) {
        if (Below(4) > 0) return;
        // Pieces already built use up the budget too. With 12 active wood pieces and a 2 from the
        // dice, the budget becomes 14.
        budget = static_cast<int32_t>(Below(4));
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            budget += edge->IsActive() && materials.contains(edge->GetMaterialType());
    }

    // Picks a joint or a place along an edge near the start, exactly or slightly beside it, or
    // else a free point. With a reach of 2 m, candidates lie less than 3 m away, so some strokes
    // are longer than a piece can be. The starting joint is a candidate as well, which gives
    // strokes without length.
    Vector2 AnyEnd(Vector2 start, float reach) {
        std::vector<Vector2> near;
        const auto add = [&](Vector2 point) {
            if (Distance(point, start) < 1.5f * reach) near.push_back(point);
        };
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive()) add(joint->Position().XY());
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            if (edge->IsActive())
                add(Lerp(edge->m_JointA->Position().XY(), edge->m_JointB->Position().XY(),
                         0.5f + RandomWithin(0.4f)));
        const float far = 1.4f * reach;
        if (near.empty() || Below(3) == 0) return start + Vector2(RandomWithin(far), RandomWithin(far));
        return Any(near) + (Below(2) ? Vector2(RandomWithin(0.5f), RandomWithin(0.5f)) : Vector2());
    }

    // The new pieces that the preview shows.
    static Pieces PreviewedPieces() {
        Pieces pieces;
        // A line in the error colour promises nothing, even if other lines are visible. The caller
        // has to make sure that a joint is selected.
        if (Pen::m_PlacementLine->m_Color == GameUI::PlacementLineErrorColor()) return pieces;
        // While the snap dot is active, the new joint comes there and not at the placement dot.
        const auto& dot = Pen::m_SnapTraceDot->IsActive() ? Pen::m_SnapTraceDot : Pen::m_PlacementDot;
        const Vector2 start = Pen::m_SelectedJoint->Position().XY(), end = dot->transform.Position().XY();
        if (Distance(start, end) < 0.2f) return pieces;
        pieces.insert({start, end, Bridge::m_BuildMaterialType});
        // Triangulation adds a piece from the new joint to the far end of each line in the normal
        // colour. Two such lines make three pieces with the main one.
        for (const engine::Line* line : Pen::m_TriangulateLines)
            if (line->IsActiveAndEnabled() && line->m_Color == GameUI::PlacementLineColor())
                pieces.insert({end, line->m_Points[1].XY(), Bridge::m_BuildMaterialType});
        return pieces;
    }

    // Lets auto-draw go on from the stroke with as many pieces as fit, mostly along pieces that are there.
    static void WaitForAutoDraw() {
        // Auto-draw goes off again before anything is noted, or the preview could grow between the
        // notes and the release.
        Profile::m_AutoDrawEnabled = true;
        RunFrames(8, 0.1);
        Profile::m_AutoDrawEnabled = false;
    }

    void DrawAnyStroke() {
        Vector2 start = AnyJoint().Position().XY();
        const float reach = std::min(BridgeMaterials::GetMaxEdgeLength(Bridge::m_BuildMaterialType), 8.0f);
        const bool isTap = Below(8) == 0;
        if (isTap) start = start + Vector2(RandomWithin(1.0f), RandomWithin(1.0f));
        const Vector2 end = isTap ? start : AnyEnd(start, reach);
        LookAt(start, Below(4) ? 12.0f : 4.0f);  // zoomed in, the end may lie below a bar
        // The pointer can't reach an end outside the screen, so such a stroke is skipped.
        if (!engine::Rect{0.0f, 0.0f, engine::Screen::Size().x, engine::Screen::Size().y}.Contains(
                OnScreen(end)))
            return;
        RunFrames(4, Below(4) ? 0.2 : 0.02);  // two quick presses on a joint split it
        // A press on the interface would never reach the joint.
        if (!engine::HitTest(OnScreen(start)).empty()) return;
        // Counted before the press, since the press itself can split a joint.
        const int splitJoints = BridgeJoints::GetNumSplitJoints();
        Hold(start, end);
        if (Below(4) == 0) WaitForAutoDraw();
        if (Below(6) == 0) Key(std::string("grzy12")[Below(6)]);  // grid, triangles, undo, materials
        RunFrames();
        if (!Pen::m_SelectedJoint) return Release();  // a slider or a number took the press
        // Noted only after the keys, because undo changes the bridge and a digit changes the
        // material while the stroke is held.
        const Edges before = EdgesOfBridge();
        const Pieces previewed = PreviewedPieces();
        const float costBefore = Budget::m_BridgeCost;
        const size_t steps = BridgeUndo::m_Stack.size();
        const std::string tooltip = Pen::GetPlacementTooltipText();
        // A stroke of up to 0.2 m is too short to count as refused, so no reason is demanded for
        // it.
        const bool isRefused = Pen::m_PlacementLine->m_Color == GameUI::PlacementLineErrorColor() &&
                               Distance(Pen::m_SelectedJoint->Position().XY(),
                                        Pen::m_PlacementDot->transform.Position().XY()) > 0.2f;
        SCOPED_TRACE(levelName + ": " + BridgeMaterials::GetMaterialDisplayName(Bridge::m_BuildMaterialType) +
                     " from " + Text(start) + " to " + Text(end) +
                     (Profile::m_GridEnabled ? " on the grid" : "") + "\n" + tooltip +
                     "\nShown:" + Text(previewed));
        // Holding on for two more frames must change neither the bridge, nor its cost, nor the
        // tooltip.
        RunFrames(2);
        EXPECT_EQ(EdgesOfBridge(), before) << "the preview has changed the bridge";
        EXPECT_EQ(Budget::m_BridgeCost, costBefore);
        EXPECT_EQ(Pen::GetPlacementTooltipText(), tooltip);
        // Empties the list, so that the sounds taken later come from the release alone.
        TakeSounds();
        Release();
        RunFrames();
        ExpectAsPreviewed(before, costBefore, previewed, tooltip);
        const std::vector<std::string> sounds = TakeSounds();
        EXPECT_EQ(std::ranges::any_of(sounds, [](const std::string& id) { return id.ends_with("_place"); }),
                  !previewed.empty());
        // A tap or a very short stroke that promised nothing may still split a joint, so it is
        // exempt. A drawn stroke adds one step of undo however many pieces it brings, a refused
        // one adds none.
        if (isRefused || !previewed.empty()) {
            EXPECT_EQ(BridgeJoints::GetNumSplitJoints(), splitJoints);
            EXPECT_EQ(BridgeUndo::m_Stack.size(), steps + !previewed.empty());
        }
        if (isRefused) {
            // The reason is the last line of the tooltip. Without a line break, rfind gives npos,
            // which plus one is 0, and the whole text is taken.
            const std::string reason = tooltip.substr(tooltip.rfind('\n') + 1);
            EXPECT_TRUE(Shows(reason)) << reason;
        }
        drawn += !previewed.empty();
    }

    // Compares what has come with what was shown. Pieces that weren't shown have to be the halves of one that
    // the new joint has split, and cost as much as that one.
    static void ExpectAsPreviewed(const Edges& before, float costBefore, const Pieces& previewed,
                                  const std::string& tooltip) {
        const Edges after = EdgesOfBridge();
        const Pieces added = PiecesOf(Difference(after, before)), lost = PiecesOf(Difference(before, after));
        const Pieces missing = Difference(previewed, added), halves = Difference(added, previewed);
        EXPECT_TRUE(missing.empty()) << "missing:" << Text(missing);
        // If a new piece of $600 replaces an old one of $400, the refund is 400 and the bridge
        // costs 200 more. If an old piece of $800 is split into two halves of $400, the refund is
        // 0.
        const float price = CostOf(previewed), refund = CostOf(lost) - CostOf(halves);
        if (!halves.empty()) {
            EXPECT_NEAR(refund, 0.0f, 1.0f) << "came:" << Text(added) << "\nwent:" << Text(lost);
        }
        EXPECT_NEAR(Budget::m_BridgeCost - costBefore, price - refund, 0.1f);
        // Where nothing was promised, nothing may come or go. Returning here also means that the
        // first previewed piece exists further down.
        if (previewed.empty()) {
            EXPECT_TRUE(added.empty() && lost.empty());
            return;
        }
        const std::string shown = tooltip.substr(0, tooltip.find(' '));
        // Sums of floats may fall on either side of a half dollar. For 120.48, both 120 and 121
        // are accepted.
        EXPECT_TRUE(shown == Utils::FormatCash(engine::RoundToInt(price - 0.05f)) ||
                    shown == Utils::FormatCash(engine::RoundToInt(price + 0.05f)))
            << price;
        const std::string less = Localize::Get(
            "UI_LESS_OLD_PIECE", GameUI::MarkupForYellow(Utils::FormatCash(engine::RoundToInt(refund))));
        // The tooltip must mention the refund exactly when an old piece is replaced, and not when
        // one is merely split.
        EXPECT_EQ(tooltip.find(less) != std::string::npos, halves.empty() && !lost.empty()) << less;
        // Even without a piece left, one kind of road can replace the other, whatever it costs.
        const bool isRepaved = lost.size() == 1 && BridgeMaterials::IsRoadMaterial(lost.begin()->material) &&
                               !Budget::HasMaterialLeft(previewed.begin()->material);
        EXPECT_TRUE(Budget::CanAffordToBuild() || isRepaved)
            << Budget::m_BridgeCost << " of " << Budget::GetHardBudgetLimit() << ", came:" << Text(added);
    }

    // Points into the fuzzer of the current case, so it has to be set before anything is drawn by
    // chance.
    engine::Random* random = nullptr;
    std::string levelName;
    int drawn = 0;
};

TEST_F(PlacementPreviews, ShowWhatIsBuilt) {
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        random = &fuzzer.random;
        OpenAnyLevel();
        // Stops at the first failure, as later strokes would build on a bridge that is already
        // wrong.
        for (int stroke = 0; stroke < 25 && !HasFailure(); stroke++) {
            if (stroke % 5 == 0) {
                if (Below(8) == 0) RunAndReturn();
                ChooseSettings();
                MaybePlaceArc();
            }
            DrawAnyStroke();
        }
    });
    // Strokes may end early without any check, so this makes sure that some pieces were really
    // drawn over all cases.
    EXPECT_GT(drawn, 0);
}

}  // namespace
