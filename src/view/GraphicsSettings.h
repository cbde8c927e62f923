#pragma once

// The player's settings for graphics. The numeric values are stored in profiles.

// Size and position of the magnifier (PIP_Camera).
enum class PipOption : int { Off, Small, Normal, Large };
enum class PipLocation : int { TopLeft, BottomLeft, TopRight, BottomRight };

enum class ShadowResolution : int { OFF, LOW, MEDIUM, HIGH, VERY_HIGH };
enum class AntiAliasingQuality : int { EXTREME_PERFORMANCE, PERFORMANCE, DEFAULT, QUALITY, EXTREME_QUALITY };
