#pragma once

#include "bridge/tools/history/BridgeActionPacket.h"

// Code that BridgeUndo and BridgeRedo share. A piece that can be neither found nor created again is skipped.
namespace BridgeUndoRedo {

// Call when the bridge or its anchors have changed without a step, so that the recorded ones no longer fit.
void ClearHistory();
bool IsAllowed();  // false while the eraser is being dragged
void Undo(BridgeActionPacket& packet);
void Redo(BridgeActionPacket& packet);
// Undo or redo a whole step, which restores the bridge as it was. If the level editor has changed the anchors
// since, the step may have become impossible: if a joint would move onto another one or out of reach of its
// edges, nothing changes and the result is false; restored pieces that the rules no longer allow are deleted.
bool Undo(BridgeUndoStep& step);
bool Redo(BridgeUndoStep& step);

BridgeJoint* FindJoint(const BridgeActionPacket& packet);
void MoveJoint(BridgeJoint& joint, engine::Vector3 position);

// Calculate the position for undo (Before) or redo (After) from the current one, `now`. `end` is where the
// recorded step had left the piece. If the piece hasn't been moved otherwise, the result is exact.
using PositionFunction = engine::Vector3 (*)(const BridgeActionPacket& packet, engine::Vector3 now,
                                             engine::Vector3 end);
engine::Vector3 PositionBefore(const BridgeActionPacket& packet, engine::Vector3 now, engine::Vector3 end);
engine::Vector3 PositionAfter(const BridgeActionPacket& packet, engine::Vector3 now, engine::Vector3 end);
void MovePistonSlider(const BridgeActionPacket& packet, PositionFunction positionFunction);
void MoveSpringSlider(const BridgeActionPacket& packet, PositionFunction positionFunction);

}  // namespace BridgeUndoRedo
