#pragma once

#include <thread>

#include "engine/net/VideoPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/InterfaceCheck.h"
#include "progress/CampaignWorlds.h"
#include "tests/game/Game.h"
#include "tests/online/service/GalleryRoutes.h"
#include "ui/GameUI.h"
#include "ui/online/gallery/GallerySlot.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/gallery/Panel_GalleryVideo.h"

// For tests of the gallery: Ada is signed in to a service that runs in the test. The other player has markup
// in his name, which has to be shown as it is.
class GalleryOnline : public GameNotStarted {
  protected:
    using Names = std::vector<std::string>;

    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Boot();
        ada = service.SignIn("Ada").id;
        bob = service.AccountOf("<b>Bob</b>").id;
    }

    static Panel_Gallery& Browser() { return *Ui().m_Gallery; }
    static Panel_GalleryVideo& View() { return *Browser().m_GalleryVideo; }
    static const CampaignLevel& Level(size_t world, size_t index) {
        return CampaignWorlds::Instance().m_Worlds[world].m_Levels[index];
    }

    void AddEntries(int count, GalleryRoutes::Entry entry) {
        for (int i = 0; i < count; i++) routes.Add(entry);
    }
    // Waits until windows have opened or closed, and the service has answered what they ask.
    void Settle() {
        engine::Driver::RunFrames(3, 0.1);
        service.Settle();
    }
    void Click(const std::string& path) {
        EXPECT_EQ(engine::Driver::Click(path), "");
        Settle();
    }
    // Waits for the thread that decodes the video.
    // That takes real time, in which the game's clock stands still.
    void CatchUp(const engine::VideoPlayer& player) {
        while (player.IsPreparing() || player.IsPictureLate()) {
            service.Serve();
            engine::Driver::RunFrames(1, 0.0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    WebService service;
    GalleryRoutes& routes = service.GetRoutes<GalleryRoutes>();
    std::string ada, bob;
};
