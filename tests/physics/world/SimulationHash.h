#pragma once

#include <cstdint>
#include <string>

#include "physics/world/IWorldListener.h"

namespace KeloPhysics {
class World;
}

// A hash of the position and speed of all that moves in a physics world, exact to the last bit.
// `./test checked` compares the hashes of two builds.
class SimulationHash {
  public:
    void Add(const KeloPhysics::World& world);
    uint64_t Value() const { return m_Value; }

    // Writes into the folder that the environment variable ZORVANE_HASHES names, if it is set.
    static void Write(const std::string& name, const std::string& hashes);

  private:
    uint64_t m_Value = 14695981039346656037u;
};

// Hashes the game's world in each step, as long as this object exists. In the end it writes one line for each
// second.
class HashedRun final : public KeloPhysics::IWorldListener {
  public:
    explicit HashedRun(std::string name);
    ~HashedRun();
    HashedRun(const HashedRun&) = delete;

  private:
    void BeforeStep() override {}
    void AfterWorldCleared() override {}
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override;

    std::string m_Name;
    std::string m_Lines;
    SimulationHash m_Hash;
    int m_Steps = 0;
};
