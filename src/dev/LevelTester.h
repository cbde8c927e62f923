#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/FileResult.h"
#include "records/bridge/BridgeSaveData.h"

struct CampaignLevel;

// Runs bridges in the level that is open and reports the results: the bridge in the level's file, and those
// that a player might try instead. For level designers and the campaign's tests. Runs frames of its own, so
// it can't be called from inside a frame.
class LevelTester {
  public:
    enum class Verdict { Passed, Failed, Stuck, Broke };
    enum class Until { Verdict, FirstBreak };

    struct Result {
        Verdict verdict = Verdict::Stuck;
        bool isLegal = false;
        int cost = 0;
        int breaks = 0;
        float peakStress = 0.0f;  // 1 means that a piece reached its strength
        float seconds = 0.0f;

        bool Passes() const { return verdict == Verdict::Passed && isLegal; }
        bool Holds() const { return verdict == Verdict::Passed && breaks == 0; }  // legal or not
        std::string Describe() const;
    };
    struct Attempt {
        std::string name;
        BridgeSaveData bridge;
    };

    // The anchors on both sides of a gap. Where a side has none, its joint has no name and lies just short of
    // that side.
    struct Gap {
        BridgeJointProxy from, to;
    };

    static std::vector<Gap> Gaps();
    // Starts and ends in the state BUILD. `watch` is called 15 times per second of the run.
    static Result Run(const BridgeSaveData& bridge, Until until = Until::Verdict,
                      const std::function<void(float seconds)>& watch = {});

    // Moves each joint by a few centimetres, as if an unsteady hand had copied the bridge. Edges may become
    // too long.
    static BridgeSaveData AddJitter(BridgeSaveData bridge, uint32_t seed);
    // Bridges of nothing but road: the road of `bridge` alone, and both kinds of road across every gap, from
    // straight to sagging.
    static std::vector<Attempt> CreateRoadOnlyBridges(const BridgeSaveData& bridge);
    // The level of which a challenge is a variant. Null for levels that aren't challenges.
    static const CampaignLevel* MainLevelOf(const CampaignLevel* challenge);

    // Reports, in LevelTesterReport.cpp.
    // Prints how the bridge in the level's file does, step by step, and the results of the other bridges.
    static void PrintReport();
    // Saves one image with pictures of the level's bridge and of its run, side by side.
    [[nodiscard]] static engine::FileResult SaveFilmStrip(const std::string& file);
};
