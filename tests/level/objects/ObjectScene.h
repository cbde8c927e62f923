#pragma once

#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/math/Vector3.h"
#include "physics/world/World.h"
#include "tests/bridge/BridgeScene.h"

// An empty level in which tests create the objects that players put into levels.
class ObjectScene : public BridgeScene {
  protected:
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

    static KeloPhysics::World& World() { return *KeloPhysics::World::instance(); }

    // Returns the warnings that were logged since the last call. Errors fail the test.
    static std::vector<std::string> TakeWarnings() {
        std::vector<std::string> warnings;
        for (const engine::LogLine& line : engine::TakeLog()) {
            EXPECT_NE(line.level, engine::LogLevel::Error) << line.text;
            if (line.level == engine::LogLevel::Warning) warnings.push_back(line.text);
        }
        return warnings;
    }

    static testing::AssertionResult IsAt(Vector3 position, Vector2 expected) {
        if (Distance(position.XY(), expected) < 0.002f) return testing::AssertionSuccess();
        return testing::AssertionFailure() << "the position is " << position.x << ", " << position.y;
    }
};
