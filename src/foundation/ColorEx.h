/*
 * Compile-time color constants, each built from three byte values of 0 to 255, and a function that
 * multiplies two colors. Everything is constexpr, so other constants can be derived from these
 * without any code at startup.
 */
#pragma once

#include "engine/math/Color.h"

// Colors of the physics debug drawings.
namespace Common::Extension::ColorEx {

using engine::Color;

inline constexpr Color pink = Color::FromBytes(248, 41, 217);
inline constexpr Color lightGray = Color::FromBytes(191, 191, 191);
inline constexpr Color gray = Color::FromBytes(127, 127, 127);
inline constexpr Color darkGray = Color::FromBytes(63, 63, 63);
inline constexpr Color roadGrad = Color::FromBytes(85, 68, 68);
inline constexpr Color woodBrown = Color::FromBytes(204, 119, 34);
inline constexpr Color steelRed = Color::FromBytes(204, 51, 51);
inline constexpr Color hydraulicViolet = Color::FromBytes(153, 136, 187);
inline constexpr Color ropeBrown = Color::FromBytes(166, 124, 82);
inline constexpr Color cableGray = Color::FromBytes(136, 153, 153);
inline constexpr Color edgeGreen = Color::FromBytes(20, 227, 30);
inline constexpr Color segmentYellow = Color::FromBytes(255, 230, 26);
inline constexpr Color fixedNodeRed = Color::FromBytes(167, 43, 43);
inline constexpr Color dynamicNodeYellow = Color::FromBytes(255, 235, 4);
inline constexpr Color splitNodeGreen = Color::FromBytes(0, 255, 0);
inline constexpr Color backgroundGray = Color::FromBytes(145, 145, 145);
inline constexpr Color aeroBlue = Color::FromBytes(124, 185, 232);
inline constexpr Color amber = Color::FromBytes(255, 126, 0);

// Multiplies channel by channel, alpha included: a tint channel of 1 keeps the color's channel and
// 0 clears it. Alphas of 0.5 and 0.5 give 0.25. Nothing is clamped, so factors above 1 can give a
// result above 1.
constexpr Color Tint(Color color, Color tint) {
    return {color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a};
}

}  // namespace Common::Extension::ColorEx
