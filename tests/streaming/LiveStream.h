#pragma once

#include <functional>
#include <string>
#include <vector>

#include "records/bridge/BridgeSaveData.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "tests/game/Game.h"
#include "tests/online/service/StreamRoutes.h"

// The game as an edition that streams would run it, in the level FirstBridge, with the service at hand.
class LiveStream : public Game {
  protected:
    using Names = std::vector<std::string>;

    void SetUp() override;

    void GoLive();               // until the level has been pushed
    void Pass(float seconds);    // the service answers meanwhile
    void Pull() { Pass(1.7f); }  // and one push, where the level has changed
    [[nodiscard]] bool PassUntil(const std::function<bool()>& condition, float seconds = 30.0f);

    // Across the gap of FirstBridge. A bare road breaks; bridges of different names have different bytes.
    static BridgeSaveData Road(const std::string& name);
    static BridgeSaveData Truss(const std::string& name);
    static void AddJoint(BridgeSaveData& bridge, const std::string& id, float x, float y);
    static void AddEdge(BridgeSaveData& bridge, const std::string& a, const std::string& b,
                        BridgeMaterialType material);
    // Without the network. None when the game doesn't take it.
    static KeloTwitchSuggestions::Suggestion Suggest(const std::string& viewer, const BridgeSaveData& bridge,
                                                     int bits = 0);
    static Names NamesOf(const std::vector<KeloTwitchSuggestions::Suggestion>& suggestions);
    static Names ShownRows();

    WebService service;
    StreamRoutes& stream = service.Area<StreamRoutes>();
};
