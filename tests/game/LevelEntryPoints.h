#pragma once

#include <map>
#include <string>
#include <vector>

#include "tests/game/Game.h"

struct CampaignLevel;

// Knows all ways in which a player gets into a level, and takes a snapshot of the game's state afterwards.
class LevelEntryPoints : public GameNotStarted {
  protected:
    struct EntryPoint {
        const char* name;
        GameState leadsTo;
        void (*take)();
    };
    // The values of the game's static fields, and what it shows, by name.
    using Snapshot = std::map<std::string, std::string>;

    void SetUp() override;
    static const std::vector<EntryPoint>& All();
    static Snapshot TakeSnapshotAfter(const EntryPoint& entry);
    static Snapshot TakeSnapshot();
    static void Settle(GameState state);  // Waits until the game is in this state and its camera is at rest.
    // counts from 1, through all worlds
    static const CampaignLevel* Level(size_t number);
};
