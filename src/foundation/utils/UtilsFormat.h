#pragma once

#include <string>

// Values as the interface shows them, on every device with the same signs. Whole numbers round halves to the
// even neighbour, decimals round them away from zero.
namespace Utils {

std::string FormatInteger(float value);
std::string FormatIntegerWithCommas(int value);
std::string FormatOneDecimalPlace(float value);
std::string FormatOneDecimalPlace_Floor(float value);  // 2.99 shows as 2.9
std::string FormatTwoDecimalPlaces(float value);
std::string FormatShortest(float value);  // as few digits as it needs, up to 7

std::string FormatDistance(float metres);
std::string FormatDistanceOneDecimalPlace(float metres);
std::string FormatSpeed(float metresPerSecond);
std::string FormatAcceleration(float acceleration);
std::string FormatWeight(float weight);  // already in the game's own unit
std::string FormatAngle(float degrees);
std::string FormatTime(float seconds);
std::string FormatPercentage(float share);  // from 0 to 1
std::string FormatPercentageToOneDecimalPlace(float share);

// Amounts that no finite budget has show as unlimited.
std::string FormatCash(int amount);
std::string FormatMaterialBudget(int count);
std::string FormatVariant(int variantIndex, int numVariants);

}  // namespace Utils
