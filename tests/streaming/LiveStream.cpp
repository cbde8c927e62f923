/*
 * Gives the streaming tests a running level, a web service to talk to and bridges to send.
 * `GoLive` links the account and waits for the stream, after which `Pass` and `PassUntil` let
 * frames and web requests advance together. `Road` and `Truss` build bridges for the open level,
 * and `Suggest` delivers one without the web service.
 */
#include "tests/streaming/LiveStream.h"

#include "bridge/BridgeSave.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "game/WebFeatures.h"
#include "level/Sandbox.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchReplies.h"
#include "ui/GameUI.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_Suggestions.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"

namespace {

// The joints of the road from left to right, of which the first and the last are anchors.
std::string DeckJoint(int number) {
    // Joints 1 to 5 become "deck1" to "deck5". The ends must bear the ids of the level's anchors,
    // or the road would hang on nothing.
    return number == 0 ? "left" : number == 6 ? "right" : "deck" + std::to_string(number);
}

}  // namespace

void LiveStream::SetUp() {
    Game::SetUp();
    OpenLevel("FirstBridge");
    WebFeatures::Start();
    // The requests made at the start are finished and their lines discarded, so that a test sees
    // only its own.
    service.Settle();
    service.TakeLines();
}

void LiveStream::GoLive() {
    KeloTwitch::AuthorizeWithKey(StreamRoutes::Key);
    KeloTwitch::StartStream();
    // A failed assertion leaves only this method, so the calling test goes on, though it is marked
    // as failed.
    ASSERT_TRUE(PassUntil([this] { return !stream.levelHash.empty(); }));
}

void LiveStream::Pass(float seconds) {
    // The condition is never met, so the full time passes and the result says nothing.
    static_cast<void>(PassUntil([] { return false; }, seconds));
}

bool LiveStream::PassUntil(const std::function<bool()>& condition, float seconds) {
    // The condition is tried before the clock is looked at, so it gets a chance even with 0
    // seconds, and once more after the last frame. Unscaled time keeps the limit independent of
    // the game's speed.
    const float end = engine::Time::UnscaledNow() + seconds;
    while (!service.SettleUntil(condition)) {
        if (engine::Time::UnscaledNow() >= end) return false;
        engine::Driver::RunFrames(1, 0.1);
    }
    return true;
}

void LiveStream::AddJoint(BridgeSaveData& bridge, const std::string& id, float x, float y) {
    bridge.m_BridgeJoints.push_back({.m_Pos = {x, y, 0.0f}, .m_Guid = id});
}

void LiveStream::AddEdge(BridgeSaveData& bridge, const std::string& a, const std::string& b,
                         BridgeMaterialType material) {
    // The id comes from the number of edges so far, which keeps it unique as long as edges are
    // only appended here.
    bridge.m_BridgeEdges.push_back({material, "edge" + std::to_string(bridge.m_BridgeEdges.size()), a, b});
}

BridgeSaveData LiveStream::Road(const std::string& name) {
    BridgeSaveData bridge;
    // The anchors come from the open level, so `SetUp` must have run. The five joints between them
    // are 2 metres apart.
    bridge.m_Anchors = BridgeSave::Serialize().m_Anchors;
    for (int i = 1; i < 6; i++) AddJoint(bridge, DeckJoint(i), 2.0f * i, 5.0f);
    for (int i = 0; i < 6; i++) AddEdge(bridge, DeckJoint(i), DeckJoint(i + 1), BridgeMaterialType::ROAD);
    // The first edge's id carries the name, which makes otherwise equal bridges differ.
    bridge.m_BridgeEdges.front().m_Guid = name;
    return bridge;
}

BridgeSaveData LiveStream::Truss(const std::string& name) {
    BridgeSaveData bridge = Road(name);
    for (int i = 0; i < 6; i++) {
        const std::string top = "top" + std::to_string(i);
        // The top joints sit above the middle of each road piece, at x = 1, 3 and so on up to 11.
        AddJoint(bridge, top, 2.0f * i + 1.0f, 6.5f);
        AddEdge(bridge, DeckJoint(i), top, BridgeMaterialType::WOOD);
        AddEdge(bridge, top, DeckJoint(i + 1), BridgeMaterialType::WOOD);
        if (i > 0) AddEdge(bridge, "top" + std::to_string(i - 1), top, BridgeMaterialType::WOOD);
    }
    return bridge;
}

KeloTwitchSuggestions::SuggestionPtr LiveStream::Suggest(const std::string& viewer,
                                                         const BridgeSaveData& bridge, int bits) {
    // The counter outlives a single test, so no id is given twice while the program runs.
    static int count = 0;
    const std::string id = "direct" + std::to_string(++count);
    KeloTwitch::ConsumeSuggestion({id, {"id/" + viewer, viewer}, "", Sandbox::m_CurrentLayoutHash, bits},
                                  bridge.SerializeBinary());
    // Searching by id tells a dropped bridge from one that was accepted, even if the viewer has
    // others in the list.
    for (const auto& suggestion : KeloTwitchSuggestions::m_Suggestions)
        if (suggestion->m_FileId == id) return suggestion;
    return nullptr;
}

LiveStream::Names LiveStream::NamesOf(const std::vector<KeloTwitchSuggestions::SuggestionPtr>& suggestions) {
    Names names;
    for (const auto& suggestion : suggestions) names.push_back(suggestion->m_Username);
    return names;
}

LiveStream::Names LiveStream::ShownRows() {
    const auto& tab = *GameUI::m_Instance->m_KeloTwitchMain->m_SuggestionsPanel;
    Names names;
    for (const auto* row : tab.Object().GetAllBelow<KeloTwitchSuggestionSlot>(true))
        if (row->Object().IsActive() && !row->Object().IsBelow(*tab.m_BackedUpSuggestions))
            names.push_back(row->m_Suggestion->m_Username);
    return names;
}
