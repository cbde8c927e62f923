/*
 * Derives velocity and acceleration from the change in position between fixed steps, and shows a
 * moving average of each. Without an object to measure, the label is emptied.
 */
#include "dev/probes/AccelerationMeter.h"

#include <algorithm>
#include <numeric>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "foundation/NumberFormat.h"

FIELDS_OF(AccelerationMeter, t, text, horizontalMeasurementOnly, numFramesToAverage)

void AccelerationMeter::Started() {
    // Otherwise the first step would measure a jump from the default position.
    if (t) prevPosition = t->transform.Position();
}

void AccelerationMeter::FixedUpdate() {
    if (t) Measure();
    if (text) text->SetText(t ? lastDisplayString : "");
}

void AccelerationMeter::Measure() {
    constexpr float StepsPerSecond = 1.0f / engine::Time::FixedStep;
    const engine::Vector3 position = t->transform.Position();
    // If a step took 0.02 s, a move of 0.1 would give a speed of 5.
    const engine::Vector3 velocity = (position - prevPosition) * StepsPerSecond;
    const float speed = UpdateAverage(velocities, velocity);
    const float acceleration = UpdateAverage(accelerations, (velocity - prevVelocity) * StepsPerSecond);
    // Replaced only after both differences have been taken.
    prevPosition = position;
    prevVelocity = velocity;
    lastDisplayString =
        "Velocity     " + FormatDecimals(speed, 1) + "\r\nAcceleration " + FormatDecimals(acceleration, 1);
}

float AccelerationMeter::UpdateAverage(std::vector<float>& values, engine::Vector3 measured) const {
    values.push_back(horizontalMeasurementOnly ? Dot(measured, t->transform.Right()) : measured.Length());
    // The limit is at least 1, so the value just added stays and the division below is never by
    // zero.
    if (std::ssize(values) > std::max(numFramesToAverage, 1)) values.erase(values.begin());
    return std::accumulate(values.begin(), values.end(), 0.0f) / static_cast<float>(values.size());
}
