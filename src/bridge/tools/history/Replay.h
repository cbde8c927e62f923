#pragma once

#include "bridge/tools/history/BridgeActionPacket.h"

// What undo and redo share. An object that a packet names and that can be neither found nor made anew is
// passed over.
namespace Replay {

bool IsAllowed();  // not in the middle of a stroke of the eraser
void Undo(BridgeActionPacket& packet);
void Redo(BridgeActionPacket& packet);
// What a step has brought back, but the rules no longer allow: its anchor was moved since.
void DropForbidden(const BridgeStep& step);

BridgeJoint* FindJoint(const BridgeActionPacket& packet);
void MoveJoint(BridgeJoint& joint, engine::Vector3 position);

// Where a movement leads from here. `end` is where the step has left the piece, and mostly it still is there.
using Movement = engine::Vector3 (*)(const BridgeActionPacket& packet, engine::Vector3 now,
                                     engine::Vector3 end);
engine::Vector3 Before(const BridgeActionPacket& packet, engine::Vector3 now, engine::Vector3 end);
engine::Vector3 After(const BridgeActionPacket& packet, engine::Vector3 now, engine::Vector3 end);
void MovePistonSlider(const BridgeActionPacket& packet, Movement movement);
void MoveSpringSlider(const BridgeActionPacket& packet, Movement movement);

}  // namespace Replay
