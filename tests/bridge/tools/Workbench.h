#pragma once

#include <string>
#include <vector>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "game/build/GameToolMode.h"
#include "tests/game/Game.h"

class HydraulicsPhase;

// The whole game, in an empty valley with one anchor at (0, 0) and the banks far away. Wood is in hand, at
// $100 a metre and 2 m at most; the grid and all helps are off.
class Workbench : public Game {
  protected:
    using enum BridgeMaterialType;
    using enum BridgeAction;
    using Actions = std::vector<BridgeAction>;
    using Names = std::vector<std::string>;

    void SetUp() override;
    static void OpenAnew();
    static void OpenWithBridge();  // a road on a triangle, a piston and a phase, for the trials
    static void LookAt(Vector2 point, float cameraSize);
    static void ShowGrid();
    static HydraulicsPhase& AddPhase(const std::string& guid);

    // Put there behind the player's back, with the joints that it needs.
    static BridgeEdge& Edge(Vector2 a, Vector2 b, BridgeMaterialType material = WOOD);
    static BridgeJoint* JointAt(Vector2 point);
    static BridgeEdge* EdgeAt(Vector2 a, Vector2 b);
    static int NumEdges() { return BridgeEdges::GetNumActiveEdges(); }
    static int NumJoints() { return BridgeJoints::GetNumActiveNonAnchorJoints(); }
    static Actions LastStep();

    static void Hold(Vector2 from, Vector2 to);  // a drag that isn't let go yet
    static void Draw(Vector2 from, Vector2 to, BridgeMaterialType material = WOOD);
    static void Touch(int finger, Vector2 point, bool down);
    static void Key(char key) { engine::Driver::Strike(static_cast<engine::KeyCode>(key)); }
    static void RunAndReturn();
    static bool Heard(const std::string& sound);  // since the last question
    static bool Shows(const std::string& text);
};
