#pragma once

#include <string>
#include <vector>

#include "records/level/SandboxLayoutData.h"
#include "tests/game/Game.h"

class Vehicle;

// The game, and a level that a test puts together: two banks from x = 0 to the gap's width, and water.
class Course : public Game {
  protected:
    static constexpr float Deck = 5.0f, Ground = 5.12f;
    SandboxLayoutData level;

    void Banks(float gap, float leftRaised = 0.0f, float rightRaised = 0.0f);
    std::string Anchor(Vector2 place);
    std::string Joint(Vector2 place);
    void Edge(const std::string& a, const std::string& b,
              BridgeMaterialType material = BridgeMaterialType::ROAD);
    void FirmRoad(Vector2 from, Vector2 to);  // on anchors all along
    // With its flag and its template's tuning, facing the flag.
    VehicleProxy& Car(const std::string& guid, Vector2 start, Vector2 flag,
                      const std::string& kind = "CompactCar");
    CheckpointProxy& Mark(const std::string& guid, float x);  // of the last car
    void StopMark(const std::string& guid, float x, const std::string& restart, bool reverses,
                  float delay = 0.0f);
    void Timeline(const std::vector<std::vector<std::string>>& stages, const std::string& checkpoint = "");
    void Open();  // and `level` is empty again

    static Vehicle& Live(const std::string& guid);
    static float X(const std::string& guid);
    static bool RunFastUntil(const std::function<bool()>& condition,
                             double seconds = 60.0);  // six steps a frame
};
