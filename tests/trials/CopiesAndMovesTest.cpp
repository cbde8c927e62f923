/*
 * Checks that the bridge tools build exactly what their preview promised, in random levels with
 * tight limits. OpenAnyLevel prepares level, budget and split joints; after that, each turn either
 * copies and pastes or moves one joint. PasteAndCompare works out pieces, price, undo steps, sound
 * and message from the clipboard before the click, and compares them with the bridge after it.
 * Move does the same with the position and cost shown just before the release. IsLegal is asked
 * before and after, since neither tool may turn a legal bridge into an illegal one.
 */
#include <algorithm>
#include <set>

#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardEdge.h"
#include "bridge/tools/clipboard/ClipboardJoint.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "foundation/GameSettings.h"
#include "online/workshop/WorkshopSubmit.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "tests/game/Game.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "view/Cameras.h"
#include "view/ScreenMessage.h"

using namespace engine;

namespace {

// Copies, mirrors, joins and pastes parts of a level's bridge, and moves its joints, with little money and
// material left. What the preview showed before each release has to be what is built.
class CopiesAndMoves : public Game {
  protected:
    using GridPoint = std::pair<int, int>;  // in steps of 2 mm

    // The defaulted comparison gives the order that the multisets need, and the equality by which
    // they are compared.
    struct Piece {
        std::pair<GridPoint, GridPoint> ends;
        BridgeMaterialType material;
        auto operator<=>(const Piece&) const = default;
    };

    // Rounding hides small errors of calculation: 1.2003 and 1.2 both become 600.
    static GridPoint Rounded(Vector2 point) {
        return {RoundToInt(point.x * 500.0f), RoundToInt(point.y * 500.0f)};
    }
    static Piece PieceBetween(Vector2 a, Vector2 b, BridgeMaterialType material) {
        // Sorting the ends makes a piece from A to B equal to one from B to A. std::minmax returns
        // references to the two temporaries, so they have to be copied into the Piece within this
        // statement.
        return {std::minmax(Rounded(a), Rounded(b)), material};
    }
    // Edges are told apart by their address. PasteAndCompare still reads these pointers after the
    // paste, so it relies on replaced edges being switched off and not destroyed.
    static std::set<const BridgeEdge*> ActiveEdges() {
        std::set<const BridgeEdge*> edges;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            if (edge->IsActive()) edges.insert(edge);
        return edges;
    }
    static std::string Message() {
        const ScreenMessage& line = *Ui().m_TopBar->m_MessageTopCenter;
        // A hidden line may still hold an old text, so it counts as empty.
        return line.IsActiveAndEnabled() ? line.m_Message->Text() : "";
    }

    void OpenAnyLevel() {
        const auto& levels =
            m_Random.Below(3) == 0 ? CampaignWorlds::m_AllChallengeLevels : CampaignWorlds::m_AllLevels;
        const std::string file = levels[m_Random.Below(levels.size())]->m_Filename;
        // Cuts off the extension. A name without a dot stays whole, as substr then gets npos as
        // its length.
        OpenLevelWithBridge(file.substr(0, file.rfind('.')));
        Profile::m_GridEnabled = m_Random.Below(2) == 0;
        GameUI::m_Grid->SetActive(Profile::m_GridEnabled);
        Profile::m_PipOption = PipOption::Off;
        // MakeScarce derives the cash from the cost of the bridge, which therefore has to be up to
        // date for the level just opened.
        Budget::UpdateManual();
        MakeScarce();
        SplitAnyJoints();
        Driver::RunFrames();
    }

    // Leaves so little that a part of most copies is refused.
    void MakeScarce() {
        // Players may spend twice the budget, so there is money for up to 60% of the bridge again.
        if (m_Random.Below(2) == 0)
            Budget::m_CashBudget = RoundToInt(Budget::m_BridgeCost * (0.65f + 0.15f * m_Random.Next()));
        int32_t* const limits[] = {&Budget::m_RoadBudget, &Budget::m_WoodBudget, &Budget::m_SteelBudget};
        using enum BridgeMaterialType;
        // Has to be in the same order as the limits above, as both are read with the same index.
        constexpr BridgeMaterialType Materials[] = {ROAD, WOOD, STEEL};
        for (size_t i = 0; i < std::size(limits); i++) {
            // A limit of 0 stays as it is. Others become the number of active pieces that draw on
            // them, plus 0 to 7: with 20 such pieces and a draw of 5, the limit is 25, and a copy
            // with more than five of them can't be built whole.
            if (m_Random.Below(2) == 0 || *limits[i] == 0) continue;
            *limits[i] = static_cast<int32_t>(
                std::ranges::count_if(BridgeEdges::m_Edges,
                                      [&](const BridgeEdge* edge) {
                                          return edge->IsActive() &&
                                                 Budget::ShareLimit(edge->GetMaterialType(), Materials[i]);
                                      }) +
                m_Random.Below(8));
        }
    }

    void SplitAnyJoints() {
        // Joints are split only in levels that have hydraulics phases.
        if (HydraulicsPhases::m_Phases.empty()) return;
        for (BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive() && !joint->m_IsSplit && m_Random.Below(8) == 0) joint->Split();
    }

    // Needs at least one active joint in the bridge.
    BridgeJoint& AnyJoint() {
        std::vector<BridgeJoint*> joints;
        std::ranges::copy_if(BridgeJoints::m_Joints, std::back_inserter(joints), &BridgeJoint::IsActive);
        return *joints[m_Random.Below(joints.size())];
    }

    void CopyAnything() {
        const Vector2 corner = AnyJoint().Position().XY();
        const float width = 6.0f + 5.0f * m_Random.Next(), height = 3.5f + 2.5f * m_Random.Next();
        // The joint lies just inside the left edge, about halfway up. For a joint at (10, 5), a
        // width of 6 and a height of 3.5, the rectangle spans 9.9 to 15.9 across and 3.15 to 6.65
        // upwards.
        BridgeSelectionSet::SelectAllInRect({corner.x - 0.1f, corner.y - 0.1f - 0.5f * height, width, height},
                                            false);
        // Without an edge there is nothing to copy, and the caller sees from ReadyToPaste whether
        // it can go on.
        if (BridgeSelectionSet::m_Edges.empty()) return BridgeSelectionSet::CancelSelection();
        // One in eight selections is cut, so that the paste also meets a bridge with a gap.
        m_Random.Below(8) == 0 ? BridgeSelectionSet::CutSelectionSet()
                               : BridgeSelectionSet::CopySelectionSet();
        BridgeSelectionSet::CancelSelection();
    }

    // Turns the copy at random.
    // Then places it, mostly with one of its joints at or near a joint of the bridge.
    void PlaceCopy() {
        if (m_Random.Below(2) == 0) ClipboardManager::FlipHorizontal();
        if (m_Random.Below(4) == 0) ClipboardManager::FlipVertical();
        if (m_Random.Below(4) == 0) ClipboardManager::Rotate(90.0f * static_cast<float>(m_Random.Below(4)));
        if (m_Random.Below(8) == 0) ClipboardManager::Rotate(180.0f * m_Random.Next());
        // Read only after flipping and rotating, as the shift below has to start from where the
        // turned joints are now.
        const auto& copies = ClipboardManager::GetJoints();
        const Vector2 joined = copies[m_Random.Below(copies.size())]->Position();
        Vector2 way = AnyJoint().Position().XY() - joined;
        // Half of the copies miss the joint a little, which tries merging with joints that are
        // near but not in the same place.
        if (m_Random.Below(2) == 0) way += Vector2(0.5f * m_Random.Next(), 0.5f * m_Random.Next());
        ClipboardManager::ShiftContainerPosition(way);
        if (m_Random.Below(2) == 0) ClipboardManager::AlignClipboardAnchors();
    }

    // Where a copied piece will end: at the joint of the bridge that it merges with, if there is one.
    static Vector2 EndOf(const BridgeJoint* source) {
        // Both ends of each copied edge must have a joint on the clipboard, as the result is used
        // without a check.
        const ClipboardJoint& copy = *ClipboardManager::FindClipboardJointMatchingSourceJoint(source);
        return copy.WillMerge() ? copy.m_MergeBridgeJoint->Position().XY() : copy.Position();
    }

    // Everything that is expected has to be worked out before the click, because the paste changes
    // the bridge from which it is derived.
    static void PasteAndCompare() {
        std::multiset<Piece> previewed, built;
        size_t refused = 0;
        float price = 0.0f;
        for (const ClipboardEdge* copy : ClipboardManager::GetEdges()) {
            const BridgeEdge& source = *copy->m_SourceBridgeEdge;
            refused += copy->IsBad();
            // Refused pieces are neither expected in the bridge nor paid for. They only count
            // towards the message.
            if (copy->IsBad()) continue;
            const Vector2 a = EndOf(source.m_JointA), b = EndOf(source.m_JointB);
            previewed.insert(PieceBetween(a, b, source.GetMaterialType()));
            // The price follows the distance between the new ends and not the source's length,
            // since merging may stretch or shorten a piece.
            price += Distance(a, b) * source.m_Material->m_PricePerMeter;
        }
        // Each joint has to be found by its source, as EndOf relies on that.
        for (const ClipboardJoint* copy : ClipboardManager::GetJoints())
            EXPECT_EQ(
                copy->IsBad(),
                ClipboardManager::FindClipboardJointMatchingSourceJoint(copy->m_SourceBridgeJoint)->IsBad());
        const std::set<const BridgeEdge*> before = ActiveEdges();
        // IsLegal also updates the budget, so the cost below has to be read after it.
        const bool wasLegal = IsLegal();
        const float costBefore = Budget::m_BridgeCost;
        const size_t steps = BridgeUndo::m_Stack.size();
        const bool saysSomething = refused > 0 || ClipboardManager::m_Plan.HasNoEffect();
        // Old messages and sounds are dropped, so that those found after the click come from this
        // paste.
        Ui().m_TopBar->m_MessageTopCenter->ClearMessage();
        TakeSounds();
        ASSERT_EQ(Driver::Click("Clipboard/Paste"), "");
        const std::vector<std::string> sounds = TakeSounds();
        for (const BridgeEdge* edge : ActiveEdges())
            if (!before.contains(edge))
                built.insert(PieceBetween(edge->m_JointA->Position().XY(), edge->m_JointB->Position().XY(),
                                          edge->GetMaterialType()));
        EXPECT_TRUE(previewed == built) << previewed.size() << " were promised, " << built.size() << " came";
        // Pieces that the copy has replaced are refunded.
        for (const BridgeEdge* edge : before)
            if (!edge->IsActive()) price -= edge->GetCost();
        EXPECT_NEAR(Budget::m_BridgeCost - costBefore, price, 0.5f);
        // The comparison adds 1 or 0: a paste that builds something is one step of undo, however
        // many pieces it has, and one that is refused entirely is none.
        EXPECT_EQ(BridgeUndo::m_Stack.size(), steps + !previewed.empty());
        EXPECT_EQ(std::ranges::count(sounds, previewed.empty() ? "ui_error" : "ui_build_paste"), 1);
        EXPECT_EQ(!Message().empty(), saysSomething) << Message();
        // The copy stays on the clipboard, as CopyAndPaste uses it three times.
        EXPECT_TRUE(ClipboardManager::ReadyToPaste());
        // A bridge that was illegal before may stay so.
        EXPECT_TRUE(IsLegal() || !wasLegal);
    }

    // Refreshes the budget first, since the amounts left are read from it. Edges that are not
    // active may have any length.
    static bool IsLegal() {
        Budget::UpdateManual();
        return Budget::CanAffordToBuild() && Budget::m_RoadLeft >= 0 && Budget::m_WoodLeft >= 0 &&
               Budget::m_SteelLeft >= 0 && !WorkshopSubmit::BridgeHasIllegalNodePlacement() &&
               std::ranges::all_of(BridgeEdges::m_Edges, [](const BridgeEdge* edge) {
                   return !edge->IsActive() || edge->IsValidLength();
               });
    }

    void CopyAndPaste() {
        CopyAnything();
        if (!ClipboardManager::ReadyToPaste()) return;
        for (int i = 0; i < 3; i++) {
            PlaceCopy();
            Driver::RunFrames();
            PasteAndCompare();
            if (m_Random.Below(2) == 0) Driver::PressKey(LetterKey('Z'));
        }
        // Escape has to empty the clipboard, so that no copy is left over for the next turn.
        Driver::PressKey(KeyCode::Escape);
        Driver::RunFrames();
        EXPECT_FALSE(ClipboardManager::ReadyToPaste());
    }

    void Move() {
        const BridgeJoint& joint = AnyJoint();
        if (joint.m_IsAnchor) return;
        const bool wasLegal = IsLegal();
        const Vector2 from = joint.Position().XY();
        const Vector2 to = from + Vector2(3.0f * m_Random.Next(), 3.0f * m_Random.Next());
        PointAt(from);
        if (GameUI::IsPointerOverGameObject()) return;  // a bar covers the joint
        GameToolMode::SetMode(GameToolModeType::MOVE);
        Driver::Press();
        // Stops halfway, so that the joint is dragged through a point in between and doesn't jump
        // to the end.
        PointAt(Lerp(from, to, 0.5f));
        PointAt(to);
        // The press may have picked another joint or none, and then nothing can be said about this
        // one.
        if (BridgeJointMovement::m_SelectedJoint == &joint) {
            const Vector2 shown = joint.Position().XY(), wanted = GameUI::SnapPosToGrid(to).XY();
            // A joint that can't follow the pointer all the way must come with a message. Gaps up
            // to the node's radius plus 0.05 don't count.
            const bool staysBehind = Distance(shown, wanted) > GameSettings::NodeRadius() + 0.05f;
            EXPECT_TRUE(!staysBehind || !Message().empty()) << "nothing tells why the joint stays behind";
            const float price = Budget::m_BridgeCost;
            const size_t steps = BridgeUndo::m_Stack.size();
            Driver::Release();
            Budget::UpdateManual();
            // Compared exactly: the release must leave the joint where it was last shown, and the
            // cost as it was during the drag.
            EXPECT_EQ(joint.Position().XY(), shown);
            EXPECT_EQ(Budget::m_BridgeCost, price);
            // A joint that ends where it began adds no step of undo.
            EXPECT_EQ(BridgeUndo::m_Stack.size(), steps + (shown != from));
            EXPECT_TRUE(IsLegal() || !wasLegal);
        }
        // Ends the press also where the block above was skipped.
        Driver::Release();
        GameToolMode::SetMode(GameToolModeType::BUILD);
    }

    // The seed has no effect on the cases, as each of them replaces the generator with the
    // fuzzer's.
    Random m_Random{1};
};

TEST_F(CopiesAndMoves, WhatWasShownComes) {
    Trial::PlayCases([this](Fuzzer& fuzzer) {
        m_Random = fuzzer.random;
        OpenAnyLevel();
        // All turns share one level, so later ones meet what earlier ones have built or moved.
        for (int turn = 0; turn < 8; turn++) {
            SCOPED_TRACE("turn " + std::to_string(turn));
            m_Random.Below(2) == 0 ? CopyAndPaste() : Move();
        }
    });
}

}  // namespace
