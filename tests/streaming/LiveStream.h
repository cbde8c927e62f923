#pragma once

#include <functional>
#include <string>
#include <vector>

#include "records/bridge/BridgeSaveData.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "tests/game/Game.h"
#include "tests/online/service/StreamRoutes.h"

// Runs the game with its streaming features switched on, which are off in the published game. The level is
// FirstBridge, and a web service of the test's own takes the place of the real one.
class LiveStream : public Game {
  protected:
    using Names = std::vector<std::string>;

    void SetUp() override;

    void GoLive();             // starts the stream and waits until the level has been sent
    void Pass(float seconds);  // lets game time pass, in which the service answers
    // long enough for one request of new bridges, and for sending a changed level
    void Pull() { Pass(1.7f); }
    [[nodiscard]] bool PassUntil(const std::function<bool()>& condition, float seconds = 30.0f);

    // Bridges for the gap of FirstBridge. A road alone breaks. The name is part of the bridge, so that
    // differently named ones have different hashes.
    static BridgeSaveData Road(const std::string& name);
    static BridgeSaveData Truss(const std::string& name);
    static void AddJoint(BridgeSaveData& bridge, const std::string& id, float x, float y);
    static void AddEdge(BridgeSaveData& bridge, const std::string& a, const std::string& b,
                        BridgeMaterialType material);
    // Adds a viewer's bridge without the network. Returns null if the game refuses it.
    static KeloTwitchSuggestions::SuggestionPtr Suggest(const std::string& viewer,
                                                        const BridgeSaveData& bridge, int bits = 0);
    static Names NamesOf(const std::vector<KeloTwitchSuggestions::SuggestionPtr>& suggestions);
    // The viewers in the list of suggestions, from top to bottom.
    static Names ShownRows();

    WebService service;
    StreamRoutes& stream = service.GetRoutes<StreamRoutes>();
};
