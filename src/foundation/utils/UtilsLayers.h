/*
 * Gives each listed layer a number and a mask in which only the bit of that number is set. Code
 * that places an object on a layer needs the number, while picking takes masks, which can be
 * joined with "|" to cover several layers. The numbers have to agree with content/layers.json.
 */
#pragma once

#include <cstdint>

// The layers of scene objects, as named in content/layers.json, and the bit masks that picking takes.
namespace Utils {

// Every number must be unique and lie from 0 to 31, or its mask would clash with another or not
// fit into 32 bits. The numbers 1, 2, 3, 6 and 7 have no constant here.
inline constexpr int DEFAULT_LAYER = 0;
inline constexpr int WATER_LAYER = 4;
inline constexpr int UI_LAYER = 5;
inline constexpr int SPRING_LAYER = 8;
inline constexpr int JOINT_LAYER = 9;
inline constexpr int EDGE_LAYER = 10;
inline constexpr int VEHICLE_LAYER = 11;
inline constexpr int SCENEGEO_LAYER = 12;
inline constexpr int SCENEGEOSTATIC_LAYER = 13;
inline constexpr int JOINT_HOTSPOT_LAYER = 14;
inline constexpr int USE_ME_NEXT_LAYER = 15;
inline constexpr int SKY_LAYER = 16;
inline constexpr int SANDBOX_SELECT_LAYER = 17;
inline constexpr int SPLINE_CONTROL_POINT_LAYER = 18;
inline constexpr int PISTON_LAYER = 19;
inline constexpr int JOINT_SELECTOR_LAYER = 20;
inline constexpr int FOREGROUND_LAYER = 21;
inline constexpr int TERRAIN_LAYER = 22;
inline constexpr int RENDER_LAST_LAYER = 23;
inline constexpr int SPLIT_JOINT_NUMBER_LAYER = 24;
inline constexpr int CUSTOM_SHAPE_VERT_LAYER = 25;
inline constexpr int CUSTOM_SHAPE_PIN_LAYER = 26;
inline constexpr int CUSTOM_SHAPE_ANCHOR_LAYER = 27;
inline constexpr int BRIDGE_PREVIEW_LAYER = 28;
inline constexpr int OUTLINE_LAYER = 29;
inline constexpr int PICKUP_BY_VEHICLE_LAYER = 30;
// The highest number that a 32-bit mask can hold; from 8 up to here, every number is taken.
inline constexpr int PICKUP_BY_VEHICLE_HOTSPOT_LAYER = 31;

// Each mask is derived from its layer, so a changed number needs no second edit here.
inline constexpr uint32_t DEFAULT_LAYER_MASK = 1u << DEFAULT_LAYER;
// The number 4 gives the mask 16. The compiler accepts a layer number where a mask is expected,
// but 4 as a mask means layer 2.
inline constexpr uint32_t WATER_LAYER_MASK = 1u << WATER_LAYER;
inline constexpr uint32_t UI_LAYER_MASK = 1u << UI_LAYER;
inline constexpr uint32_t SPRING_LAYER_MASK = 1u << SPRING_LAYER;
inline constexpr uint32_t JOINT_LAYER_MASK = 1u << JOINT_LAYER;
// Joined with JOINT_LAYER_MASK this gives 512 + 1024 = 1536, which covers both layers.
inline constexpr uint32_t EDGE_LAYER_MASK = 1u << EDGE_LAYER;
inline constexpr uint32_t VEHICLE_LAYER_MASK = 1u << VEHICLE_LAYER;
inline constexpr uint32_t SCENEGEO_LAYER_MASK = 1u << SCENEGEO_LAYER;
inline constexpr uint32_t SCENEGEOSTATIC_LAYER_MASK = 1u << SCENEGEOSTATIC_LAYER;
inline constexpr uint32_t JOINT_HOTSPOT_LAYER_MASK = 1u << JOINT_HOTSPOT_LAYER;
inline constexpr uint32_t USE_ME_NEXT_LAYER_MASK = 1u << USE_ME_NEXT_LAYER;
inline constexpr uint32_t SKY_LAYER_MASK = 1u << SKY_LAYER;
// This mask and the next have no "LAYER" in their names, unlike the others.
inline constexpr uint32_t SANDBOX_SELECT_MASK = 1u << SANDBOX_SELECT_LAYER;
inline constexpr uint32_t SPLINE_CONTROL_POINT_MASK = 1u << SPLINE_CONTROL_POINT_LAYER;
inline constexpr uint32_t PISTON_LAYER_MASK = 1u << PISTON_LAYER;
inline constexpr uint32_t JOINT_SELECTOR_LAYER_MASK = 1u << JOINT_SELECTOR_LAYER;
inline constexpr uint32_t FOREGROUND_LAYER_MASK = 1u << FOREGROUND_LAYER;
inline constexpr uint32_t TERRAIN_LAYER_MASK = 1u << TERRAIN_LAYER;
inline constexpr uint32_t RENDER_LAST_LAYER_MASK = 1u << RENDER_LAST_LAYER;
inline constexpr uint32_t SPLIT_JOINT_NUMBER_LAYER_MASK = 1u << SPLIT_JOINT_NUMBER_LAYER;
inline constexpr uint32_t CUSTOM_SHAPE_VERT_LAYER_MASK = 1u << CUSTOM_SHAPE_VERT_LAYER;
inline constexpr uint32_t CUSTOM_SHAPE_PIN_LAYER_MASK = 1u << CUSTOM_SHAPE_PIN_LAYER;
inline constexpr uint32_t CUSTOM_SHAPE_ANCHOR_LAYER_MASK = 1u << CUSTOM_SHAPE_ANCHOR_LAYER;
inline constexpr uint32_t BRIDGE_PREVIEW_LAYER_MASK = 1u << BRIDGE_PREVIEW_LAYER;
inline constexpr uint32_t OUTLINE_LAYER_MASK = 1u << OUTLINE_LAYER;
inline constexpr uint32_t PICKUP_BY_VEHICLE_LAYER_MASK = 1u << PICKUP_BY_VEHICLE_LAYER;
// Bit 31 is the sign bit of an int, so the shift starts from an unsigned 1 and masks belong in a
// uint32_t.
inline constexpr uint32_t PICKUP_BY_VEHICLE_HOTSPOT_LAYER_MASK = 1u << PICKUP_BY_VEHICLE_HOTSPOT_LAYER;

}  // namespace Utils
