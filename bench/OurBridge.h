#pragma once

#include <string>
#include <vector>

#include "bench/Truss.h"
#include "engine/scene/Ref.h"

namespace KeloPhysics {
class Node;
class Vehicle;
class World;
}  // namespace KeloPhysics

// The bridge in the game's own physics world, with the settings, materials and scene components of a run.
class OurBridge {
  public:
    explicit OurBridge(int numFloors);
    ~OurBridge();

    // The car starts at the left end of the lowest deck and drives to the right.
    void AddCar();
    void Step();
    void Step(int count);

    float Sag() const;          // of the deck, at its lowest place
    std::string Fault() const;  // what makes a measurement worthless, or ""
    KeloPhysics::World& World() const { return *m_World; }

  private:
    const Truss m_Truss;
    engine::Ref<KeloPhysics::World> m_World;
    std::vector<engine::Ref<KeloPhysics::Node>> m_Joints;
    engine::Ref<KeloPhysics::Vehicle> m_Car;
};
