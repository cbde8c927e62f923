#pragma once

#include <vector>

#include "engine/core/Random.h"
#include "engine/scene/SceneObject.h"
#include "tests/online/service/WebService.h"

// The game as an edition with a web service, for two of five monkeys: the player is signed in, all
// ways into the online windows are open, there are replays to share, and viewers send bridges during a
// stream. Some replies come late, others are garbage.
class OnlineEdition {
  public:
    explicit OnlineEdition(uint32_t seed);  // after the game has booted
    void Serve();                           // after each frame
    static bool HasReply();                 // whether the game reads a reply in its next frame

  private:
    void FillWorkshop();
    void FillGallery();
    void FillRankings();
    void FindHiddenButtons();
    static void RecordReplays(uint32_t seed);
    void SendBridge();

    engine::Random m_Random;
    size_t m_Luck = 0;  // decides about all replies of a frame together, as their order isn't always the same
    WebService m_Service;
    const WebService::Account* m_Player = nullptr;
    std::vector<engine::Ref<engine::SceneObject>> m_HiddenButtons;
};
