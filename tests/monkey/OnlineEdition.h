#pragma once

#include "engine/core/Dice.h"
#include "tests/online/service/WebService.h"

// The game as an edition with a web service would run it, signed in and with all of its doors open. Some
// replies come late, others are garbage.
class OnlineEdition {
  public:
    explicit OnlineEdition(uint32_t seed);  // once the game has booted
    void Serve();                           // after each frame

  private:
    void FillWorkshop();
    void FillGallery();
    void FillRankings();
    static void OpenDoors();

    engine::Dice m_Dice;
    WebService m_Service;
    const WebService::Account* m_Player = nullptr;
};
