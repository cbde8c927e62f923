#pragma once

#include <string>

// Formats values for the interface, the same way on every device. Integers round halves to the even neighbor,
// decimals round halves away from zero.
namespace Utils {

std::string FormatInteger(float value);
std::string FormatIntegerWithCommas(int value);
std::string FormatOneDecimalPlace(float value);
std::string FormatOneDecimalPlace_Floor(float value);  // rounds down: 2.99 gives 2.9
std::string FormatTwoDecimalPlaces(float value);
std::string FormatShortest(float value);  // as few digits as the value needs, at most 7

std::string FormatDistance(float metres);  // with two decimals
std::string FormatDistanceOneDecimalPlace(float metres);
std::string FormatSpeed(float metresPerSecond);
std::string FormatAcceleration(float acceleration);
std::string FormatWeight(float weight);  // in Wu, the game's own unit of weight
std::string FormatAngle(float degrees);
std::string FormatTime(float seconds);
std::string FormatPercentage(float fraction);  // from 0 to 1
std::string FormatPercentageToOneDecimalPlace(float fraction);

// FormatCash and FormatMaterialBudget return "unlimited" for negative amounts and for those that stand for an
// unlimited budget.
std::string FormatCash(int amount);
std::string FormatMaterialBudget(int count);
std::string FormatVariant(int variantIndex, int numVariants);

}  // namespace Utils
