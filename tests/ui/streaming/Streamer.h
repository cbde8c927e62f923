#pragma once

#include "bridge/BridgeSave.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Element.h"
#include "foundation/utils/Utils.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_Suggestions.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"

// A streamer stands in a level with a bridge of her own, and her window is open. No service is behind it. A
// unit of the canvas is one and a half pixels, so that the two can't be mixed up unseen.
class Streamer : public GameNotStarted {
  protected:
    using Names = std::vector<std::string>;
    using Suggestion = KeloTwitchSuggestions::Suggestion;
    static constexpr float PixelsPerUnit = 1.5f;

    void SetUp() override {
        engine::Screen::SetSize(1920, 1080);
        Boot();
        OpenLevelWithBridge("1-03");
        m_OwnBridge = BridgeSave::Serialize();
        KeloTwitch::m_StreamStarted = true;
        Window().Object().SetActive(true);
        engine::Driver::RunFrames();
        TakeSounds();
    }

    static Panel_KeloTwitchMain& Window() { return *Hub().m_KeloTwitchMain; }
    static void Click(std::string_view path) { EXPECT_EQ(engine::Driver::Click(path), "") << path; }
    // It ends with the button still down.
    static void Pull(std::string_view path, Vector2 units) {
        EXPECT_EQ(engine::Driver::MoveOver(path), "") << path;
        engine::Driver::Press();
        engine::Driver::MoveTo(engine::Input::PointerPosition() + units * PixelsPerUnit);
    }
    // What the profile's file holds for a setting. All that wasn't saved is lost by asking.
    template <class T>
    static T Saved(const T& setting) {
        EXPECT_TRUE(Profile::Load());
        return setting;
    }

    // The streamer's bridge without its last few edges.
    Suggestion Suggest(const std::string& viewer, int bits = 0, size_t missingEdges = 1) const {
        BridgeSaveData bridge = m_OwnBridge;
        bridge.m_BridgeEdges.resize(bridge.m_BridgeEdges.size() - missingEdges);
        const std::string hash = Utils::MD5HashFor(bridge.SerializeBinary());
        return KeloTwitchSuggestions::Create(viewer, "id/" + viewer, "file", bridge, hash,
                                             KeloTwitch::UpdateCurrentLayoutHash(),
                                             KeloTwitchSuggestionTag::NONE, bits);
    }
    static Names ListedViewers() {
        Names names;
        for (const auto* row : Window().m_SuggestionsPanel->m_ContentRectTransform->Object().Children())
            if (row->IsActive())
                names.push_back(row->Get<KeloTwitchSuggestionSlot>()->m_Suggestion->m_Username);
        return names;
    }

    BridgeSaveData m_OwnBridge;
};
