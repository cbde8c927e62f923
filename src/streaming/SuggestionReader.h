#pragma once

#include <optional>
#include <span>

#include "records/bridge/BridgeSaveData.h"

// Checks bridges that viewers have sent. With autoplay they are loaded and run live, and nobody has seen them
// before. Such a bridge may break the level's rules, but must not crash or stall the game.
namespace SuggestionReader {

// Each limit is many times what the largest bridge of the campaign needs.
inline constexpr size_t MaxBytes = 1 << 20;  // zipped or unzipped
inline constexpr size_t MaxJoints = 2000;
inline constexpr size_t MaxEdges = 2000;
inline constexpr size_t MaxSplitJoints = 128;  // during a run, each may meet and join any other
inline constexpr size_t MaxMovingEdges = 500;  // ropes, springs and hydraulics
inline constexpr size_t MaxEdgesPerJoint = 64;
inline constexpr size_t MaxPhaseEntries = 10000;  // phases, with the pistons and joints in each
inline constexpr size_t MaxIdLength = 64;
inline constexpr float MaxTotalLinkLength = 5000.0f;    // ropes and springs are made of many small objects
inline constexpr float MaxDistanceFromCenter = 500.0f;  // from the middle of the level

// Reads a bridge for the level on screen. Returns nullopt and logs a warning if the record is damaged or
// exceeds a limit.
std::optional<BridgeSaveData> Read(std::span<const uint8_t> bytes);

}  // namespace SuggestionReader
