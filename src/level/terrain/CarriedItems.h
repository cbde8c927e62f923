#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/math/Vector3.h"

class SandboxItem;

// Vehicles, flags, checkpoints, anchors and ramps stand on ground, and boats float on water. When the editor
// moves the ground or changes the water, they go with it. What only touches the side of the ground goes along
// sideways, but not up and down.
//
// What carries an object is decided when it has been put somewhere. So ground that rises to an anchor in the
// air, and sinks again, leaves it there.
namespace CarriedItems {

// How an object stood when an edit had ended.
struct ItemState {
    engine::Vector3 position;
    std::string ground;      // the undo id of the ground that carries it; empty if there is none
    engine::Vector3 offset;  // from the ground, when it was put there
    bool isBeside = false;   // touches the side of the ground, and doesn't rise and sink with it
    bool isAfloat = false;
};
using ItemStates = std::map<std::string, ItemState>;  // by undo id

ItemStates CaptureItemStates();  // to be called at the end of an edit
// Returns null for an object that the present edit has created.
const ItemState* BeforeEdit(const SandboxItem& item);

// To be called after each change of ground. What is selected moves with the selection. Anchors that the
// bridge holds back stay behind, and return to their position when the ground next moves. WaterBlocks moves
// the boats.
void FollowGround();
bool WillCarry(const SandboxItem* item);  // when the selection is dragged

}  // namespace CarriedItems
