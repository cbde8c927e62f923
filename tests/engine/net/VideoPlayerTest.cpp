#include "engine/net/VideoPlayer.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <thread>

#include "engine/core/Log.h"
#include "engine/net/Video.h"
#include "engine/platform/Driver.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "tests/online/service/WebService.h"

using namespace engine;

namespace {

// Returns a video of 30 frames in 3 seconds, of 4:3 format: blue water under a sky. The sky's green value
// starts at 0 and grows by 8 with each frame, so its color tells which frame is shown.
Bytes Dawn(const std::string& extension) {
    return ReadFile("tests/engine/net/dawn." + extension).value();
}

struct Videos : testing::Test {
    Videos() { player.targetTexture = std::make_shared<Texture>(64, 36); }

    // The video is decoded in another thread, which takes real time. The game's clock stands still while this
    // waits.
    void CatchUp() {
        while (player.IsPreparing() || player.IsPictureLate()) {
            service.Serve();
            Driver::RunFrames(1, 0.0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void Prepare(const std::string& url) {
        player.url = url;
        player.Prepare();
        CatchUp();
    }
    // Returns the number of the frame that is shown, read from the sky's color.
    int FrameSeen() {
        CatchUp();
        return static_cast<int>(std::lround(player.targetTexture->GetPixel(32, 30).g * 255 / 8));
    }

    WebService service;
    VideoPlayer& player = SceneObject::Make("Player").Add<VideoPlayer>();
};

}  // namespace

TEST_F(Videos, PlayPauseResumeEndAndLoop) {
    int preparations = 0, ends = 0;
    player.prepareCompleted.Add([&] { preparations++; });
    player.loopPointReached.Add([&] { ends++; });
    for (const char* extension : {"mp4", "webm"}) {
        SCOPED_TRACE(extension);
        preparations = ends = player.startFrame = 0;
        player.isLooping = false;
        Prepare(service.Store(Dawn(extension)));
        ASSERT_EQ(player.FrameCount(), 30);
        EXPECT_NEAR(player.Length(), 3.0, 1e-6);

        player.Play();
        // 0.75 seconds at 10 frames a second
        Driver::RunFrames(15, 0.05);
        EXPECT_EQ(FrameSeen(), 7);
        EXPECT_GT(player.targetTexture->GetPixel(32, 4).b, 0.9f);
        // The texture is wider than the video, so there are black bars at its sides.
        EXPECT_EQ(player.targetTexture->GetPixel(2, 4), Color::Black());
        player.Pause();
        Driver::RunFrames(5, 0.1);
        EXPECT_EQ(FrameSeen(), 7);
        player.Play();
        Driver::RunFrames(40, 0.1);
        EXPECT_EQ(FrameSeen(), 29);
        EXPECT_TRUE(player.IsPaused());
        EXPECT_EQ(ends, 1);

        // Starts in the middle, between two key frames. The video must not be downloaded again.
        player.startFrame = 17;
        player.isLooping = true;
        Prepare(player.url);
        player.Play();
        EXPECT_EQ(FrameSeen(), 17);
        Driver::RunFrames(31, 0.05);
        EXPECT_EQ(FrameSeen(), 2);
        EXPECT_EQ(ends, 2);
        EXPECT_EQ(preparations, 2);
        EXPECT_EQ(service.TakeLines().size(), 1u);
    }
}

TEST_F(Videos, OnlyTheLastOneAskedForIsPrepared) {
    service.Hold("slow");
    player.url = service.StoreAt("/content/slow.mp4", "never looked at");
    player.Prepare();
    service.Settle();
    Prepare(service.Store(Dawn("webm")));
    service.Release("slow");
    service.Settle();
    EXPECT_TRUE(player.IsPrepared());
    EXPECT_TRUE(TakeLog().empty());

    player.Object().SetActive(false);
    EXPECT_EQ(player.Frame(), -1);
}

// Videos come from players. None may open a file of this computer.
TEST_F(Videos, WhatIsNoVideoFromTheWebIsNeverPrepared) {
    const std::string local = std::filesystem::absolute("tests/engine/net/dawn.mp4");
    for (const std::string& url :
         {local, "file://" + local, service.Address("/content/gone.mp4"),
          service.StoreAt("/content/empty.mp4", ""),
          service.StoreAt("/content/list.mp4", "ffconcat version 1.0\nfile " + local + "\n")}) {
        Prepare(url);
        EXPECT_FALSE(player.IsPrepared()) << url;
        EXPECT_EQ(TakeLog().size(), 1u) << url;
    }
}

// The tables of an MP4 file tell the size and time of each frame. Here they announce 20 million frames.
TEST(Video, AFewBytesThatAnnounceMillionsOfFramesTakeNoMemory) {
    Bytes file = Dawn("mp4");
    const auto put = [&](std::string_view table, int offset, uint32_t number) {
        const auto place = std::ranges::search(file, table).begin() + offset;
        for (int i = 0; i < 4; i++) place[i] = static_cast<uint8_t>(number >> (24 - 8 * i));
    };
    put("stsz", 8, 1);  // one byte for each frame
    for (const auto& [table, offset] : {std::pair{"stsz", 12}, {"stsc", 16}, {"stts", 12}})
        put(table, offset, 20'000'000);

    const auto peakKilobytes = [] {
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss;
    };
    const long before = peakKilobytes();
    std::string whyNot;
    EXPECT_FALSE(Video::Open(file, whyNot));
    EXPECT_LT(peakKilobytes() - before, 200'000);
}

// Changes or cuts the file at many places. That must not crash, and most damaged files are still partly
// playable.
TEST(Video, DamagedFilesShowWhatIsLeftOfThem) {
    for (const char* extension : {"mp4", "webm"}) {
        const Bytes whole = Dawn(extension);
        int playable = 0;
        for (size_t place = 0; place < whole.size(); place += 23) {
            Bytes changed = whole;
            changed[place] ^= 0xFF;
            for (const Bytes& file : {changed, Bytes(whole.begin(), whole.begin() + place)}) {
                std::string whyNot;
                const auto video = Video::Open(file, whyNot);
                EXPECT_EQ(whyNot.empty(), video != nullptr);
                if (!video) continue;
                playable += !video->Draw(0, 7, 5, false).empty();
                video->Draw(video->FrameAt(video->Length()), 7, 5, false);
            }
        }
        EXPECT_GT(playable, 50) << extension;
    }
}

// The file has one picture of plain #3CB450, and says that its colors are coded as in high-definition video.
TEST_F(Videos, KeepTheColorsThatTheirFileNames) {
    Prepare(service.Store(ReadFile("tests/engine/net/meadow.webm").value()));
    player.Play();
    CatchUp();
    const Color seen = player.targetTexture->GetPixel(32, 18);
    EXPECT_NEAR(seen.r * 255, 0x3C, 6);
    EXPECT_NEAR(seen.g * 255, 0xB4, 6);
}
