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

// For tests of live streams: a streamer has a bridge of her own in a
// level, and her window is open. No service answers. The interface's units
// are 1.5 pixels here, so that a test notices when the two are mixed up.
class Streamer : public GameNotStarted {
  protected:
    using Names = std::vector<std::string>;
    using SuggestionPtr = KeloTwitchSuggestions::SuggestionPtr;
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

    static Panel_KeloTwitchMain& Window() { return *Ui().m_KeloTwitchMain; }
    static void Click(std::string_view path) { EXPECT_EQ(engine::Driver::Click(path), "") << path; }
    // Drags, and leaves the button pressed.
    static void Pull(std::string_view path, Vector2 units) {
        EXPECT_EQ(engine::Driver::MoveOver(path), "") << path;
        engine::Driver::Press();
        engine::Driver::MoveTo(engine::Input::PointerPosition() + units * PixelsPerUnit);
    }
    // Reads the setting from the profile's file. Changes that weren't saved are lost.
    template <class T>
    static T Saved(const T& setting) {
        EXPECT_TRUE(Profile::Load());
        return setting;
    }

    // A viewer's suggestion: the streamer's bridge without its last edges.
    SuggestionPtr Suggest(const std::string& viewer, int bits = 0, size_t missingEdges = 1) const {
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
