#pragma once

#include <vector>

#include "engine/core/Dice.h"
#include "engine/scene/SceneObject.h"
#include "tests/online/service/WebService.h"

// The game as an edition with a web service would run it: signed in, with all of its doors open, replays, and
// viewers whenever the player streams. Some replies come late, others are garbage.
class OnlineEdition {
  public:
    explicit OnlineEdition(uint32_t seed);  // once the game has booted
    void Serve();                           // after each frame
    static bool HasReply();                 // the game reads one in its next frame

  private:
    void FillWorkshop();
    void FillGallery();
    void FillRankings();
    void FindDoors();
    static void RecordReplays(uint32_t seed);
    void SendBridge();

    engine::Dice m_Dice;
    size_t m_Luck = 0;  // of all requests in a frame, which come in any order
    WebService m_Service;
    const WebService::Account* m_Player = nullptr;
    std::vector<engine::Ref<engine::SceneObject>> m_Doors;
};
