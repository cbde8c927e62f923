#pragma once

#include <string>
#include <vector>

#include "records/level/SandboxLayoutData.h"
#include "tests/game/Game.h"

class Vehicle;

// Lets a test put a level together and play it: two banks with water between them, from x = 0 to the width of
// the gap. Fill `level` with the functions below, then call Open.
class Course : public Game {
  protected:
    // Heights of the road's middle line, and of the wheels on it.
    static constexpr float Deck = 5.0f, Ground = 5.12f;
    SandboxLayoutData level;

    void Banks(float gap, float leftRaised = 0.0f, float rightRaised = 0.0f);
    std::string Anchor(Vector2 position);
    std::string Joint(Vector2 position);
    void Edge(const std::string& a, const std::string& b,
              BridgeMaterialType material = BridgeMaterialType::ROAD);
    void FirmRoad(Vector2 from, Vector2 to);  // a road on an anchor at each joint, which can't break
    // Adds a vehicle with the usual settings of its kind, and its flag. It faces the flag.
    VehicleProxy& Car(const std::string& guid, Vector2 start, Vector2 flag,
                      const std::string& kind = "CompactCar");
    CheckpointProxy& AddCheckpoint(const std::string& guid, float x);  // adds a star for the last car
    // Adds a sign that stops the last car. The phase `restart` sends it on, after a delay and possibly turned
    // around.
    void AddStopCheckpoint(const std::string& guid, float x, const std::string& restart, bool reverses,
                           float delay = 0.0f);
    // Each stage lists what starts in it. A timeline with a checkpoint starts when that is reached.
    void Timeline(const std::vector<std::vector<std::string>>& stages, const std::string& checkpoint = "");
    void Open();  // opens the level and empties `level`

    // The vehicle in the opened level.
    static Vehicle& GetVehicle(const std::string& guid);
    static float X(const std::string& guid);
    // Runs until the condition is true. Each frame has six physics steps, which is faster than RunUntil.
    static bool RunFastUntil(const std::function<bool()>& condition, double seconds = 60.0);
};
