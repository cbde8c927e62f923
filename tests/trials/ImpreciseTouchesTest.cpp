/*
 * Plays the game through touches with random errors, and checks that a bridge built this way gets
 * crossed. Build turns a list of pieces into strokes and taps. These report touches and move the
 * game on through Frame, which also keeps the trembling thumb on the screen. Each case has to set
 * random and choose a phone before it touches anything, since the errors are drawn from the one
 * and scaled by the other. The first test redraws stored bridges, and the second makes its own
 * level first.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterial.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/terrain/TerrainIslands.h"
#include "tests/game/Game.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"

using namespace engine;

namespace {

// Builds on a small phone. One hand holds it, with a thumb that rests on the screen, and a finger of the
// other hand plays. Both tremble, and the finger misses every place by up to a millimetre.
class ImpreciseTouches : public GameNotStarted {
  protected:
    struct Piece {
        Vector2 from, to;
        BridgeMaterialType material;
    };

    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Device::SetPhone(true);
        Boot();
        // Not Wait, because random is still null here and Frame draws from it.
        Driver::RunSeconds(1.0);
    }

    void UseAnyPhone() {
        constexpr struct {
            int width, height;
            float inches;
        } Phones[] = {{1280, 720, 5.0f}, {1334, 750, 4.7f}, {2400, 1080, 6.5f}};
        const auto& [width, height, inches] = Phones[random->Below(std::size(Phones))];
        Input::ReportTouch(9, {}, false);  // the thumb rests elsewhere on another phone
        Screen::SetSize(width, height);
        // The diagonal in pixels by the diagonal in inches, then by 25.4 millimetres. For 1280 x
        // 720 and 5 inches that is 1469 / 5 / 25.4, about 11.6 pixels.
        Device::SetPixelsPerMillimeter(std::hypot(width, height) / inches / 25.4f);
    }

    // At most this far away, in pixels. (Both coordinates together can be 1.4 long.)
    Vector2 RandomOffset(float millimetres) {
        // Drawn one after the other, as the order in which arguments are evaluated is not fixed,
        // and a seed must give the same offset everywhere.
        const float x = random->Next(), y = random->Next();
        return Vector2(x, y) * (millimetres * Device::PixelsPerMillimeter() * 0.7f);
    }

    // One frame, in which the resting thumb trembles.
    void Frame() {
        // Close to the edge: 3 mm from it, whatever the phone's resolution.
        const Vector2 thumb(3.0f * Device::PixelsPerMillimeter(), 0.4f * Screen::Size().y);
        Input::ReportTouch(9, thumb + RandomOffset(1.0f), true);
        Driver::RunFrames();
    }
    void Wait(float seconds) {
        // Counts 60 frames to the second, so 0.5 seconds are 30 frames. A part of a frame is
        // dropped.
        for (int i = 0; i < static_cast<int>(seconds * 60.0f); i++) Frame();
    }

    // Presses, rests for 2 to 7 frames, moves in 8 to 19 steps, and rests for up to 13 frames more
    // before it lifts. Each position is followed by a frame of its own, so that the game gets to
    // see the whole way.
    void Stroke(Vector2 from, Vector2 to) {
        const Vector2 start = from + RandomOffset(0.7f), bend = RandomOffset(3.0f);
        Input::ReportTouch(1, start, true);
        for (size_t i = 2 + random->Below(6); i > 0; i--) Frame();
        const size_t steps = 8 + random->Below(12);
        for (size_t i = 1; i <= steps; i++) {
            // The factor for the bend is 0.75 at a quarter of the way, 1 in the middle and 0 at
            // the end. So a bend of up to 3 mm never shifts where the stroke arrives.
            const float ratio = static_cast<float>(i) / static_cast<float>(steps);
            // The way is bent, most of all in its middle.
            Input::ReportTouch(1, Lerp(start, to, ratio) + bend * (ratio * (1.0f - ratio) * 4.0f), true);
            Frame();
        }
        // The player looks where the piece would end, and lets go when it is right, often at once.
        for (size_t i = random->Below(14); i > 0; i--) {
            Input::ReportTouch(1, to + RandomOffset(0.4f), true);
            Frame();
        }
        Input::ReportTouch(1, to + RandomOffset(0.7f), false);  // the fingertip rolls as it lifts
        // The lift has had no frame yet. The game handles it in this wait.
        Wait(0.3f);
    }

    // Moves two fingers apart around a point, which zooms in there.
    void Spread(Vector2 middle, float millimetresBefore, float millimetresAfter) {
        const float before = 0.5f * millimetresBefore * Device::PixelsPerMillimeter();
        const float after = 0.5f * millimetresAfter * Device::PixelsPerMillimeter();
        for (int i = 0; i <= 20; i++) {
            const Vector2 half(std::lerp(before, after, static_cast<float>(i) / 20.0f), 0.0f);
            Input::ReportTouch(1, middle - half + RandomOffset(0.2f), true);
            // The second finger lands two frames after the first, as two fingers rarely touch down
            // together. They lift one after the other as well.
            if (i > 1) Input::ReportTouch(2, middle + half + RandomOffset(0.2f), true);
            Frame();
        }
        Input::ReportTouch(2, middle, false);
        Frame();
        Input::ReportTouch(1, middle, false);
        Wait(0.5f);
    }

    void Tap(Vector2 position) {
        const Vector2 at = position + RandomOffset(1.0f);
        Input::ReportTouch(1, at, true);
        // Held for 3 to 7 frames, with a slight tremble that a tap has to bear.
        for (size_t i = 3 + random->Below(5); i > 0; i--) {
            Frame();
            Input::ReportTouch(1, at + RandomOffset(0.4f), true);
        }
        Input::ReportTouch(1, at + RandomOffset(0.4f), false);
        Wait(0.7f);
    }
    void Tap(const std::string& path) {
        // A button that can't be clicked fails here with its reason, and not later as a tap
        // without effect. The assertion leaves only this method, so the caller goes on.
        ASSERT_EQ(Driver::GetClickFailureReason(path), "") << path;
        Tap(MiddleOf(path));
    }
    static Vector2 MiddleOf(const std::string& path) {
        const SceneObject* object = &Ui().Object();
        for (size_t start = 0; start < path.size();) {
            // Takes one name at a time, each searched for below the object found before: for
            // TopBar/UndoButton first the bar, then the button in it. After the last name, find
            // gives npos and the size of the path takes its place.
            const size_t end = std::min(path.find('/', start), path.size());
            object = object->FindBelow(path.substr(start, end - start));
            start = end + 1;
        }
        return object->Get<Element>()->PixelRect().Center();
    }

    static std::string ButtonOf(BridgeMaterialType material) {
        switch (material) {
            case BridgeMaterialType::ROAD:
                return "RoadButton";
            case BridgeMaterialType::REINFORCED_ROAD:
                return "ReinforcedRoadButton";
            case BridgeMaterialType::STEEL:
                return "SteelButton";
            case BridgeMaterialType::HYDRAULICS:
                return "HydraulicsButton";
            case BridgeMaterialType::ROPE:
                return "RopeButton";
            case BridgeMaterialType::CABLE:
                return "CableButton";
            default:
                return "WoodButton";
        }
    }

    // The reach shrinks to the distance of the best joint so far, so the last one taken is the
    // nearest. The result is null if no active joint is closer than the reach.
    static const BridgeJoint* JointNear(Vector2 point, float reach = 0.2f) {
        const BridgeJoint* nearest = nullptr;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive() && Distance(joint->Position().XY(), point) < reach) {
                reach = Distance(joint->Position().XY(), point);
                nearest = joint;
            }
        return nearest;
    }
    static bool IsBuilt(const Piece& piece) {
        // Either direction counts, as Build may have swapped the ends. The material is not
        // compared.
        const BridgeJoint *a = JointNear(piece.from), *b = JointNear(piece.to);
        return a && b && std::ranges::any_of(BridgeEdges::m_Edges, [&](const BridgeEdge* edge) {
                   return edge->IsActive() && ((edge->m_JointA == a && edge->m_JointB == b) ||
                                               (edge->m_JointA == b && edge->m_JointB == a));
               });
    }

    // Draws each piece from a joint that is there already. A piece that went wrong is undone and drawn again.
    void Build(std::vector<Piece> pieces) {
        std::string tool;
        while (!pieces.empty()) {
            // Takes the first piece with an end at a joint, so the bridge grows outwards from what
            // stands, in whatever order the list is. Each piece must get its connection at some
            // point, or the assertion ends the build.
            const auto next = std::ranges::find_if(
                pieces, [](const Piece& piece) { return JointNear(piece.from) || JointNear(piece.to); });
            ASSERT_TRUE(next != pieces.end());
            // Copied before the erase, after which next is no longer valid.
            Piece piece = *next;
            pieces.erase(next);
            // A stroke has to begin at a joint, so the end that has one becomes the start.
            if (!JointNear(piece.from)) std::swap(piece.from, piece.to);
            // Taps a material only when it differs from the last one, and remembers it in the same
            // step.
            if (tool != ButtonOf(piece.material)) Tap("Materials/" + (tool = ButtonOf(piece.material)));
            for (int tries = 0; !IsBuilt(piece); tries++) {
                // Allows four strokes, with tries from 0 to 3. If the fourth has failed too, the
                // next turn stops here.
                ASSERT_LT(tries, 4) << piece.from.x << " " << piece.from.y << " to " << piece.to.x << " "
                                    << piece.to.y;
                const int edges = BridgeEdges::GetNumActiveEdges();
                // If there is a joint at the far end already, the stroke aims at where it really
                // stands, which may be almost 0.2 away from the plan. Aiming at the plan would add
                // that error to the finger's own.
                const BridgeJoint* end = JointNear(piece.to);
                Stroke(OnScreen(JointNear(piece.from)->Position().XY()),
                       OnScreen(end ? end->Position().XY() : piece.to));
                if (IsBuilt(piece)) break;
                // Undoes only what this stroke has changed. After a stroke that built nothing,
                // undo would take back the good piece before it.
                if (BridgeEdges::GetNumActiveEdges() != edges) Tap("TopBar/UndoButton");
            }
        }
    }

    void BuildAndCross(const std::vector<Piece>& pieces) {
        Build(pieces);
        // An assertion in Build leaves only Build, so this stops a run over a bridge that isn't
        // finished.
        if (HasFatalFailure()) return;
        Tap("TopBar/SimButton");
        Wait(3.0f);
        EXPECT_EQ(FinishRun(), Outcome::Passed);
    }

    static void CloseLevel() {
        GameStateManager::SwitchToState(GameState::MAIN_MENU);
        Driver::RunSeconds(2.0);
    }

    // Points into the fuzzer of the running case, so each case sets it before the first touch.
    Random* random = nullptr;
};

TEST_F(ImpreciseTouches, BuildWhatCrossesALevel) {
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        random = &fuzzer.random;
        UseAnyPhone();
        constexpr const char* Levels[] = {"2-01", "2-05", "3-01", "3-02", "4-02", "5-02"};
        const char* level = Levels[random->Below(std::size(Levels))];
        SCOPED_TRACE(level);
        OpenLevelWithBridge(level);
        std::vector<Piece> pieces;
        // Copies positions and materials instead of keeping the edges, since the level is opened
        // anew before the pieces are drawn.
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            pieces.push_back({edge->m_JointA->Position().XY(), edge->m_JointB->Position().XY(),
                              edge->m_Material->m_MaterialType});
        OpenLevel(level);
        Bridge::Clear();  // removes the bridge that was saved when the level was left
        Wait(1.0f);
        BuildAndCross(pieces);
    });
}

TEST_F(ImpreciseTouches, MakeALevelAndCrossIt) {
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        random = &fuzzer.random;
        UseAnyPhone();
        // The case before may have left a level open, and the taps below start from the main menu.
        CloseLevel();
        Wait(1.0f);
        Tap("MainMenuNew/SandboxButton");
        Wait(1.0f);
        Tap("TopBar/SandboxCreateVehiclesButton");
        Stroke(MiddleOf("SandboxCreateVehicles/Tiles/Van"), OnScreen({-4.0f, 6.0f}));
        Tap("TopBar/SandboxCreateObjectsButton");
        Stroke(MiddleOf("SandboxCreateObjects/Tiles/Anchor"), OnScreen({6.0f, 4.0f}));
        const SandboxItem* anchor = SandboxSelectionSet::GetSelectedItem();
        ASSERT_TRUE(anchor);
        // The finger has missed its goal by a little, so the pier must start from where the anchor
        // really stands, not from 6, 4.
        const Vector2 middle = anchor->GetTransform().Position().XY();
        Tap("TopBar/BuildButton");
        Wait(1.0f);
        // The fingers end twice as far apart as they began. Zoomed in, the same millimetre of
        // error is a smaller part of a piece.
        Spread(OnScreen({6.0f, 5.0f}), 15.0f, 30.0f);
        // A road over the gap of 12 m with a wooden truss above it, and a pier on the new anchor.
        std::vector<Piece> pieces;
        // Six roads of 2 m, with joints at 0, 2, 4 and so on up to 12.
        for (float x = 0.0f; x < 12.0f; x += 2.0f)
            pieces.push_back({{x, 5.0f}, {x + 2.0f, 5.0f}, BridgeMaterialType::ROAD});
        for (float x = 0.0f; x < 12.0f; x += 2.0f) {
            pieces.push_back({{x, 5.0f}, {x + 1.0f, 6.5f}, BridgeMaterialType::WOOD});
            pieces.push_back({{x + 1.0f, 6.5f}, {x + 2.0f, 5.0f}, BridgeMaterialType::WOOD});
            // Joins the tops at 1, 3, 5, 7, 9 and 11 with five beams. The first turn has no top to
            // its left, as that would be at -1.
            if (x > 0.0f) pieces.push_back({{x - 1.0f, 6.5f}, {x + 1.0f, 6.5f}, BridgeMaterialType::WOOD});
        }
        // Meets the road at the joint between its third and fourth piece, so the middle of the
        // bridge rests on the anchor.
        pieces.push_back({middle, {6.0f, 5.0f}, BridgeMaterialType::WOOD});
        BuildAndCross(pieces);
    });
}

}  // namespace
