#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "records/bridge/BridgeSaveData.h"

struct CampaignLevel;

// Puts bridges to the test in the level that is open, for those who design levels and for the campaign's
// tests: the one in the level's file, and those that a player would try instead. It runs frames of its own.
class LevelTrial {
  public:
    enum class Verdict { Passed, Failed, Stuck, Broke };
    enum class Until { Verdict, FirstBreak };

    struct Result {
        Verdict verdict = Verdict::Stuck;
        bool isLegal = false;
        int cost = 0;
        int breaks = 0;
        float peakStress = 0.0f;
        float seconds = 0.0f;

        bool Passes() const { return verdict == Verdict::Passed && isLegal; }
        bool Holds() const { return verdict == Verdict::Passed && breaks == 0; }  // legal or not
        std::string Describe() const;
    };
    struct Attempt {
        std::string name;
        BridgeSaveData bridge;
    };

    // The anchors at its edges. An edge without one has a joint without a name, just short of it.
    struct Gap {
        BridgeJointProxy from, to;
    };

    static std::vector<Gap> Gaps();
    // From the building state and back to it. `watch` is called every fifteenth of a second of the run.
    static Result Run(const BridgeSaveData& bridge, Until until = Until::Verdict,
                      const std::function<void(float seconds)>& watch = {});

    // As an unsteady hand would copy it: each joint is a few centimetres off. An edge may end up too long.
    static BridgeSaveData Shaken(BridgeSaveData bridge, uint32_t seed);
    // Nothing but road: that of the given bridge, and both kinds across every gap, from taut to sagging.
    static std::vector<Attempt> RoadsAlone(const BridgeSaveData& bridge);
    // The main level of which a challenge is a twist; none for other levels.
    static const CampaignLevel* MainLevelOf(const CampaignLevel* challenge);

    // Prints how the bridge in the level's file fares, step by step, and how the others do.
    static void PrintReport();
    // Pictures of that bridge and of its run, side by side.
    [[nodiscard]] static bool SaveFilm(const std::string& file);
};
