#pragma once

#include <string>
#include <vector>

#include "records/bridge/BridgeSaveData.h"

// The bridge of somebody who doesn't want to think: straight road across every gap, with a row of identical
// triangles. NaiveBridgeSearch uses it to find levels that are too easy.
struct NaiveBridge {
    enum class Side { Above, Below, Both };
    // Extra edges to anchors that the bridge doesn't touch, or between two such anchors.
    enum class Ties { None, ToAnchors, BetweenAnchors };

    BridgeMaterialType road = BridgeMaterialType::ROAD;
    BridgeMaterialType triangles = BridgeMaterialType::WOOD;
    Side side = Side::Above;
    float height = 1.0f;  // of the triangles
    float panel = 2.0f;   // longest piece of road
    Ties ties = Ties::None;
    std::vector<std::string> split;  // names of the split joints, as given by Build
    float piston = 0.0f;    // setting of the pistons that move the leaves of a drawbridge, as in PistonProxy
    bool isInTurn = false;  // each leaf opens in a phase of its own, and closes in the next one
    std::vector<std::string> without;  // names of edges and tips that are left out because they carry nothing

    // Makes the bridge for the level that is open.
    BridgeSaveData Build() const;
    static bool IsTip(const std::string& joint);  // whether this is the tip of a triangle
    // All ways to turn the road into a drawbridge. Each is a list of the joints to split.
    static std::vector<std::vector<std::string>> FindDrawbridgeSplits(float panel);

    // As one line, such as "ROAD WOOD Above 1.25 2 ToAnchors".
    std::string ToText() const;
    static NaiveBridge FromText(const std::string& text);
};
