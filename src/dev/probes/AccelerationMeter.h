#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// The speed and the acceleration of an object, each as the mean of the last steps.
class AccelerationMeter : public engine::Component {
    FIELDS(AccelerationMeter)
    engine::Ref<engine::SceneObject> t;
    engine::Ref<engine::Label> text;
    bool horizontalMeasurementOnly = false;  // along the target's right axis, and with a sign
    int numFramesToAverage = 25;

    engine::Vector3 prevPosition, prevVelocity;
    std::vector<float> velocities, accelerations;
    std::string lastDisplayString;

    void Started() override;
    void FixedUpdate() override;

  private:
    void Measure();
    float AddToMean(std::vector<float>& values, engine::Vector3 measured) const;
};
