#pragma once

#include "engine/scene/Ref.h"
#include "physics/math/Layer.h"
#include "physics/math/Vec2.h"

namespace engine {
class SceneObject;
}
namespace Kelo::Physics {
struct CollisionEvent;
}

namespace KeloPhysics {

struct NormalAndDistance {
    Kelo::Math::Vec2 normal;
    float distance = 0.0f;
};

// What a listener remembers of a contact, as seen by the body that the listener belongs to (the receiver).
struct ContactData {
    struct Point {
        bool isInTouch = false;
        NormalAndDistance normalAndDistance;  // the normal points away from the receiver
        // Whatever the listener puts here; destroyed with the record.
        engine::Ref<engine::SceneObject> userData;
    };

    engine::Ref<engine::SceneObject> receivingObject;
    engine::Ref<engine::SceneObject> otherObject;
    Layer receivingLayer{};
    Layer otherLayer{};
    float normalSign = 0.0f;  // -1 if the contact's own normals point to the receiver, otherwise 1
    Point points[2];
    // For a developer's listener: the markers of the points, and how often the contact was reported as new
    // although it was known.
    engine::Ref<engine::SceneObject> marker0, marker1;
    int debug_extraRef = 0;

    static ContactData CreateFromEvent(const Kelo::Physics::CollisionEvent& e);
    void SetNormal(int idx, Kelo::Math::Vec2 normal, float distance) {
        points[idx].normalAndDistance = {normal * normalSign, distance};
    }
};

}  // namespace KeloPhysics
