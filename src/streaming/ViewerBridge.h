#pragma once

#include <optional>
#include <span>

#include "records/bridge/BridgeSaveData.h"

// The door through which viewers' bridges come. With autoplay they are built and run live, and nobody has
// looked at them first. A bridge may break the level's rules here; it may not bring the game to its knees.
namespace ViewerBridge {

// Each is many times what the largest bridge of the campaign needs.
inline constexpr size_t MostBytes = 1 << 20;  // packed or not
inline constexpr size_t MostJoints = 2000;
inline constexpr size_t MostEdges = 2000;
inline constexpr size_t MostSplitJoints = 128;  // each may meet and join every other
inline constexpr size_t MostMovingEdges = 500;  // ropes, springs and hydraulics
inline constexpr size_t MostEdgesAtOneJoint = 64;
inline constexpr size_t MostPhaseEntries = 10000;  // phases, with the pistons and joints in each
inline constexpr size_t MostIdLength = 64;
inline constexpr float MostMetresOfLinks = 5000.0f;  // ropes and springs are made of many small objects
inline constexpr float MostMetresAway = 500.0f;      // from the middle of the level

// For the level on screen. None, with a warning in the log, for a record that is damaged or beyond a limit.
std::optional<BridgeSaveData> Read(std::span<const uint8_t> bytes);

}  // namespace ViewerBridge
