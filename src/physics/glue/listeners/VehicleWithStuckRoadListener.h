#pragma once

#include <vector>

#include "physics/glue/listeners/TemplateForAudioListener.h"
#include "physics/world/IWorldListener.h"

namespace KeloPhysics {

class Edge;
class Rigidbody;

// Breaks a piece of road that is stuck in a vehicle, because the vehicle's bodies press on it from opposite
// sides.
class VehicleWithStuckRoadListener : public TemplateForAudioListener, public IWorldListener {
    FIELDS(VehicleWithStuckRoadListener)
    VehicleWithStuckRoadListener() { trackNormals = true; }

    // Listens to exactly these bodies from now on.
    void Watch(std::vector<engine::Ref<Rigidbody>> bodies);

    void Enabled() override { Register(); }
    void Disabled() override { Unregister(); }

    void BeforeStep() override {}
    void AfterWorldCleared() override {}
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override { Process(); }

    void Process();

  private:
    struct RoadContact {
        engine::Ref<engine::SceneObject> road;
        NormalAndDistance point;
    };

    void Register();
    void Unregister();
    void CollectRoadContacts();
    void BreakIfPinched(const engine::SceneObject& road);

    std::vector<engine::Ref<Rigidbody>> m_AllBodies;
    // The road pieces that the vehicle touched in the last step, and where, in the order of contacts.
    std::vector<engine::Ref<engine::SceneObject>> m_Roads;
    std::vector<RoadContact> m_RoadContacts;
};

}  // namespace KeloPhysics
