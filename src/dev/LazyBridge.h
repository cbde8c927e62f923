#pragma once

#include <string>
#include <vector>

#include "records/bridge/BridgeSaveData.h"

// What someone builds who doesn't want to think: road straight across every gap, and on it a row of triangles
// that are all alike.
struct LazyBridge {
    enum class Side { Above, Below, Both };
    enum class Ties { None, ToAnchors, BetweenAnchors };  // to or between those that lie near

    BridgeMaterialType road = BridgeMaterialType::ROAD;
    BridgeMaterialType triangles = BridgeMaterialType::WOOD;
    Side side = Side::Above;
    float height = 1.0f;  // of the triangles
    float panel = 2.0f;   // the longest piece of road
    Ties ties = Ties::None;
    std::vector<std::string> split;    // joints, by the names that Draw gives them
    float piston = 0.0f;               // how far those move that hold the leaves
    bool isInTurn = false;             // each leaf opens in a phase of its own, and closes in the next
    std::vector<std::string> without;  // pieces and tips that he has found to carry nothing

    // In the level that is open.
    BridgeSaveData Draw() const;
    static bool IsTip(const std::string& joint);  // of a triangle
    // The joints at which the road of each gap could be taken apart.
    static std::vector<std::vector<std::string>> WaysToSplit(float panel);

    // In one line, such as "ROAD WOOD Above 1.25 2 ToAnchors".
    std::string ToText() const;
    static LazyBridge FromText(const std::string& text);
};
