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

// What a listener keeps of one contact, from its own side.
struct ContactData {
    struct Point {
        bool isInTouch = false;
        NormalAndDistance normalAndDistance;        // away from the receiver
        engine::Ref<engine::SceneObject> userData;  // the listener's own; destroyed with the record
    };

    engine::Ref<engine::SceneObject> receivingObject;
    engine::Ref<engine::SceneObject> otherObject;
    Layer receivingLayer{};
    Layer otherLayer{};
    float normalSign = 0.0f;  // -1 when the contact's normals point to the receiver
    Point points[2];
    // For the developer's listener: what marks each point, and how many more enters than one it has heard.
    engine::Ref<engine::SceneObject> marker0, marker1;
    int debug_extraRef = 0;

    static ContactData CreateFromEvent(const Kelo::Physics::CollisionEvent& e);
    void SetNormal(int idx, Kelo::Math::Vec2 normal, float distance) {
        points[idx].normalAndDistance = {normal * normalSign, distance};
    }
};

}  // namespace KeloPhysics
