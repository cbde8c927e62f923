#pragma once

// The player's choices about the picture. The numbers are stored in profiles.

// The magnifier that shows what lies under the finger.
enum class PipOption : int { Off, Small, Normal, Large };
enum class PipLocation : int { TopLeft, BottomLeft, TopRight, BottomRight };

enum class ShadowResolution : int { OFF, LOW, MEDIUM, HIGH, VERY_HIGH };
enum class AntiAliasingQuality : int { EXTREME_PERFORMANCE, PERFORMANCE, DEFAULT, QUALITY, EXTREME_QUALITY };
