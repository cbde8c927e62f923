#pragma once

#include <cstdint>
#include <string>

#include "physics/world/IWorldListener.h"

namespace KeloPhysics {
class World;
}

// The bits of all that moves in a world. ./test compares what two builds have written.
class SimulationHash {
  public:
    void Add(const KeloPhysics::World& world);
    uint64_t Value() const { return m_Value; }

    // Into the folder that ZORVANE_HASHES names, if there is one.
    static void Write(const std::string& name, const std::string& hashes);

  private:
    uint64_t m_Value = 14695981039346656037u;
};

// Follows the game's world as long as it lives, and writes a line for each second of simulation.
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
