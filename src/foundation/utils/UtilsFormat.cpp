/*
 * Turns numbers into texts for the interface. Most functions scale the value if needed, pass it to
 * FormatDecimals or FormatInteger and append a fixed unit; only unlimited budgets and variants
 * take their words from Localize.
 */
#include "foundation/utils/UtilsFormat.h"

#include <charconv>
#include <cmath>

#include "engine/math/Numbers.h"
#include "foundation/Localize.h"
#include "foundation/NumberFormat.h"
#include "records/level/BudgetProxy.h"

namespace Utils {

std::string FormatInteger(float value) {
    return std::to_string(engine::RoundToInt(value));
}

std::string FormatShortest(float value) {
    char text[32];
    // to_chars writes no terminating zero, so the string is built from the range up to the
    // returned pointer. From ten million on, the text has an exponent: 12345678 gives
    // "1.234568e+07".
    return {text, std::to_chars(text, std::end(text), value, std::chars_format::general, 7).ptr};
}

std::string FormatIntegerWithCommas(int value) {
    std::string text = std::to_string(value);
    const int first = value < 0 ? 1 : 0;
    // Works from the right, so an inserted comma doesn't shift the places still to come. Stopping
    // at `first` avoids a comma right after the sign: "-123456" gets one at 4, and the next place,
    // 1, ends the loop.
    for (int i = static_cast<int>(text.size()) - 3; i > first; i -= 3) text.insert(i, 1, ',');
    return text;
}

std::string FormatOneDecimalPlace(float value) {
    return FormatDecimals(value, 1);
}
std::string FormatOneDecimalPlace_Floor(float value) {
    // Rounds towards minus infinity, so -2.91 becomes -3, not -2.9.
    return FormatDecimals(std::floor(value * 10.0f) * 0.1f, 1);
}
std::string FormatTwoDecimalPlaces(float value) {
    return FormatDecimals(value, 2);
}

std::string FormatDistance(float metres) {
    return FormatDecimals(metres, 2) + " m";
}
std::string FormatDistanceOneDecimalPlace(float metres) {
    return FormatDecimals(metres, 1) + " m";
}
std::string FormatSpeed(float metresPerSecond) {
    return FormatDecimals(metresPerSecond, 1) + " m/s";
}
std::string FormatAcceleration(float acceleration) {
    return FormatDecimals(acceleration, 1) + " m/s²";
}
std::string FormatWeight(float weight) {
    return FormatDecimals(weight, 1) + " Wu";
}
std::string FormatAngle(float degrees) {
    return FormatInteger(degrees) + "º";
}
std::string FormatTime(float seconds) {
    return FormatDecimals(seconds, 1) + " s";
}
std::string FormatPercentage(float fraction) {
    // 0.125 becomes 12.5, which rounds to the even 12.
    return FormatInteger(fraction * 100.0f) + "%";
}
std::string FormatPercentageToOneDecimalPlace(float fraction) {
    return FormatDecimals(fraction * 100.0f, 1) + "%";
}

std::string FormatCash(int amount) {
    // The constant itself already counts as unlimited, so the highest amount shown as a number is
    // one below it.
    if (amount < 0 || amount >= BudgetProxy::UNLIMITED_CASH_BUDGET) return Localize::Get("UI_UNLIMITED");
    return "$" + FormatIntegerWithCommas(amount);
}

std::string FormatMaterialBudget(int count) {
    if (count < 0 || count >= BudgetProxy::UNLIMITED_MATERIAL_BUDGET) return Localize::Get("UI_UNLIMITED");
    return std::to_string(count);
}

std::string FormatVariant(int variantIndex, int numVariants) {
    // Indices count from 0 but are shown from 1: index 0 of 3 passes "1" and "3".
    return Localize::Get("UI_SANDBOX_STYLE", std::to_string(variantIndex + 1), std::to_string(numVariants));
}

}  // namespace Utils
