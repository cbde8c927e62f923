#pragma once

#include "bridge/tools/history/BridgeActionPacket.h"

// What undo and redo share. An object that a packet names and that can be neither found nor made anew is
// passed over.
namespace Replay {

bool IsAllowed();  // not in the middle of a stroke of the eraser
void Undo(const BridgeActionPacket& packet);
void Redo(const BridgeActionPacket& packet);

BridgeJoint* FindJoint(const BridgeActionPacket& packet);
void MoveJoint(BridgeJoint& joint, engine::Vector3 position);
void MovePistonSlider(const BridgeActionPacket& packet, float change);
void MoveSpringSlider(const BridgeActionPacket& packet, float change);

}  // namespace Replay
