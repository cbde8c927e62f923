#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// Shows the speed and the acceleration of an object, averaged over the last steps.
class AccelerationMeter : public engine::Component {
    FIELDS(AccelerationMeter)
    engine::Ref<engine::SceneObject> t;  // the object to measure
    engine::Ref<engine::Label> text;
    bool horizontalMeasurementOnly = false;  // along the object's right axis, with a sign
    int numFramesToAverage = 25;

    engine::Vector3 prevPosition, prevVelocity;
    std::vector<float> velocities, accelerations;
    std::string lastDisplayString;

    void Started() override;
    void FixedUpdate() override;

  private:
    void Measure();
    float UpdateAverage(std::vector<float>& values, engine::Vector3 measured) const;
};
