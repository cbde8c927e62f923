#pragma once

#include <string>
#include <vector>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "tests/game/Game.h"

class HydraulicsPhase;

// Runs the whole game in an empty valley with one anchor at (0, 0) and the banks far away. The wood tool is
// selected. Wood costs $100 a metre and reaches 2 metres. The grid and all automatic help are off.
class EmptyLevel : public Game {
  protected:
    using enum BridgeMaterialType;
    using enum BridgeAction;
    using Actions = std::vector<BridgeAction>;
    using Names = std::vector<std::string>;

    void SetUp() override;
    // Opens the valley again, without a bridge and without undo steps.
    static void OpenAnew();
    static void OpenWithBridge();  // for the trials: a road on a triangle, a piston and a phase
    static void LookAt(Vector2 point, float cameraSize);
    static void ShowGrid();
    static HydraulicsPhase& AddPhase(const std::string& guid);

    // Creates an edge and any missing joints directly, not with the player's tools, so without an undo step.
    static BridgeEdge& Edge(Vector2 a, Vector2 b, BridgeMaterialType material = WOOD);
    static BridgeJoint* JointAt(Vector2 point);
    static BridgeEdge* EdgeAt(Vector2 a, Vector2 b);
    static int NumEdges() { return BridgeEdges::GetNumActiveEdges(); }
    static int NumJoints() { return BridgeJoints::GetNumActiveNonAnchorJoints(); }
    // Returns the actions recorded in the last undo step.
    static Actions LastStep();

    static void Hold(Vector2 from, Vector2 to);  // drags without releasing
    // Draws an edge as a player does.
    static void Draw(Vector2 from, Vector2 to, BridgeMaterialType material = WOOD);
    static void Touch(int finger, Vector2 point, bool down);
    static void Key(char key) { engine::Driver::PressKey(static_cast<engine::KeyCode>(key)); }
    // Starts a run, stops it after some frames and returns to BUILD.
    static void RunAndReturn();
    static bool WasSoundPlayed(const std::string& sound);  // since the last call
    static bool Shows(const std::string& text);
};
