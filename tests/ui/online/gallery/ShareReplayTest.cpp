#include <filesystem>
#include <future>
#include <regex>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/platform/Window.h"
#include "engine/render/Texture.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "progress/AchievementData.h"
#include "tests/ui/online/gallery/GalleryOnline.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_Replay.h"
#include "ui/online/gallery/Panel_ShareReplay.h"
#include "ui/online/gallery/Panel_ShareReplayStatus.h"
#include "ui/popups/PopUpWarning.h"
#include "view/Cameras.h"
#include "view/Replays.h"

namespace Driver = engine::Driver;

// A recording of five red frames. They are 640 pixels wide, more than the 512 of the gallery's pictures.
struct RedCapture : AsyncCapture {
    FIELDS(RedCapture)
    RedCapture() {
        m_AsyncCaptureQualityPreset = {640, 4, 10};
        m_NumFrames = 5;
        for (int i = 0; i < width() * height(); i++) frame.insert(frame.end(), {255, 0, 0});
    }
    const Frame* GetFrame(int) const override { return &frame; }
    Frame frame;
};
FIELDS_OF(RedCapture)

// Panel_ShareReplay, in which players save the replay of a run as a video, or share it in the gallery.
class ShareReplay : public GalleryOnline {
  protected:
    using Failure = std::optional<std::string>;  // why a compression has failed, or null

    void SetUp() override {
        GalleryOnline::SetUp();
        OpenLevelWithBridge("1-02");
        StartRun();
        Cameras::m_AsyncCapture = &engine::SceneObject::Make("Capture").Add<RedCapture>();
        // In place of the real compressor: each compression lasts until the test sets its promise in `ends`.
        Panel_ShareReplay::m_Compressor = [this](const AsyncCapture&, const std::string& path) {
            return [path, end = ends.emplace_back().get_future().share()] {
                if (!end.get()) engine::CopyFile("tests/engine/net/dawn.mp4", path);
                return end.get();
            };
        };
    }

    static Panel_ShareReplay& Dialog() { return *Ui().m_ShareReplay; }
    static Panel_ShareReplayStatus& Status() { return *Ui().m_ShareReplayStatus; }
    static bool Says(const char* key) { return Status().m_Title->Text() == Localize::Get(key); }

    void OpenDialog() {
        Ui().m_TopBar->OnViewReplay();
        Settle();
    }
    void Share(const std::string& button) {
        OpenDialog();
        Click("ShareReplay/" + button);
        EXPECT_TRUE(Says("UI_STATUS_COMPRESSING_REPLAY"));
    }
    void EndCompression(Failure failure = {}) {
        ends.back().set_value(std::move(failure));
        while (Says("UI_STATUS_COMPRESSING_REPLAY")) {
            Driver::RunFrames(1, 0.0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void ExpectResult(const char* key, const std::string& button) {
        service.Settle();
        Driver::RunFrames(13, 0.1);
        EXPECT_TRUE(Says(key)) << Status().m_Title->Text();
        Click("ShareReplayStatus/" + button);
        EXPECT_FALSE(Dialog().IsActiveAndEnabled());
        EXPECT_FALSE(Status().IsActiveAndEnabled());
        EXPECT_FALSE(Ui().m_TopBar->m_PausedSim);
        EXPECT_EQ(engine::Time::Scale(), 1.0f);
    }

    std::deque<std::promise<Failure>> ends;
};

TEST_F(ShareReplay, KeepsAVideoAndSendsItToTheGallery) {
    OpenDialog();
    EXPECT_TRUE(Dialog().m_Replay->IsActiveAndEnabled());
    EXPECT_TRUE(Dialog().InputFieldHasFocus());
    // Longer than the 140 letters that are allowed.
    for (int i = 0; i < 3; i++) Driver::Type("äöüäöüäöüäöüäöüäöüäöüäöüäöüäöüäöüäöüäöüäöüäöüäöüäö");
    Driver::RunFrames();
    EXPECT_EQ(Dialog().m_CharCountText->Text(), "140/140");
    Click("ShareReplay/Cancel");
    EXPECT_EQ(engine::Time::Scale(), 1.0f);

    Share("SaveLocal");
    EndCompression();
    // Escape doesn't close the status, which stays for at least a second so that it can be read.
    Driver::PressKey(engine::KeyCode::Escape);
    Driver::RunFrames(9, 0.1);
    EXPECT_TRUE(Status().IsActiveAndEnabled());
    EXPECT_TRUE(Says("UI_SHAREREPLAY_SHARING"));
    Driver::RunFrames(4, 0.1);
    EXPECT_EQ(engine::Time::Scale(), 0.0f);
    Click("ShareReplayStatus/CopyToClipboardButton");
    EXPECT_EQ(engine::Window::ClipboardText(), Replays::m_Path);
    ExpectResult("UI_SHAREREPLAY_SUCCESS", "OK");
    EXPECT_TRUE(
        std::regex_match(engine::ListFiles(Replays::m_Path).at(0), std::regex(R"(ZV2-\d{8}_\d{6}\.mp4)")));
    EXPECT_TRUE(routes.entries.empty());

    Share("Gallery");
    EndCompression();
    ExpectResult("UI_SHAREREPLAY_SUCCESS", "OK");
    EXPECT_FALSE(engine::ListFiles(Replays::m_Path).empty());
    EXPECT_EQ(Dialog().SharedEntryId(), routes.entries.at(0).id);
    EXPECT_EQ(routes.entries.at(0).result, "fail");

    // When a replay is only shared, no video is kept on the device.
    std::filesystem::remove_all(Replays::m_Path);
    OpenDialog();
    Dialog().Share(ShareReplayFlags::Gallery);
    EndCompression();
    ExpectResult("UI_SHAREREPLAY_SUCCESS", "OK");
    EXPECT_EQ(routes.entries.size(), 2u);
    EXPECT_EQ(engine::ListFiles(Replays::m_Path), Names{});

    Gallery::LaunchForCurrentLevel(Dialog().SharedEntryId());
    Settle();
    CatchUp(*View().m_VideoPlayer);
    EXPECT_TRUE(View().m_VideoPlayer->IsPlaying());
    EXPECT_TRUE(View().m_TrashButton->IsActiveAndEnabled());
    const auto preview = Browser().GetSlotForIndex(0)->PreviewTexture();
    EXPECT_EQ(std::pair(preview->Width(), preview->Height()), std::pair(512, 4));
    EXPECT_EQ(preview->GetPixel(9, 1), (engine::Color{1.0f, 0.0f, 0.0f, 1.0f}));
}

TEST_F(ShareReplay, EveryFailureEndsInAButton) {
    OpenDialog();
    Dialog().Share(ShareReplayFlags::None);
    Settle();
    EXPECT_TRUE(PopUpWarning::IsActive());
    EXPECT_FALSE(Status().IsActiveAndEnabled());
    Click("PopUpWarning/OkButton");

    // A file stands in the place of the folder for videos.
    Replays::CreateReplayMovieDirectory();
    std::filesystem::remove_all(Replays::m_Path);
    engine::CopyFile("tests/engine/net/dawn.mp4", Replays::m_Path);
    Click("ShareReplay/SaveLocal");
    Click("PopUpWarning/OkButton");
    ExpectResult("UI_SHAREREPLAY_COMPRESSION_FAILED", "Cancel");
    EXPECT_TRUE(ends.empty());
    std::filesystem::remove(Replays::m_Path);

    Share("SaveLocal");
    EndCompression("Disc full");
    ExpectResult("UI_SHAREREPLAY_COMPRESSION_FAILED", "Cancel");
    EXPECT_EQ(TakeLogged("Failure Disc full"), 1);

    Share("Gallery");
    engine::Time::SetMaxFrameTime(30.0f);
    Driver::RunFrames(1, 29.0);  // one second short of the time limit
    EXPECT_TRUE(Says("UI_STATUS_COMPRESSING_REPLAY"));
    ExpectResult("UI_SHAREREPLAY_COMPRESSION_FAILED", "Cancel");
    EXPECT_EQ(TakeLogged("Failure Timeout"), 1);
    EXPECT_FALSE(AchievementData::HasUnlocked(AchievementData::Achievement::ShareReplay));

    // The compression that has timed out ends while the next one runs, and must not affect it.
    service.AnswerNext("create", {500});
    Share("Gallery");
    ends[1].set_value("Too late");
    Settle();
    EndCompression();
    ExpectResult("UI_SHAREREPLAY_FAILED", "Cancel");
    EXPECT_EQ(TakeLogged("Failed to share replay: Code 500"), 1);
    EXPECT_TRUE(AchievementData::HasUnlocked(AchievementData::Achievement::ShareReplay));

    Share("Gallery");
    Cameras::m_AsyncCapture = &engine::SceneObject::Make("No frames").Add<AsyncCapture>();
    EndCompression();
    ExpectResult("UI_SHAREREPLAY_FAILED", "Cancel");
    EXPECT_EQ(TakeLogged("failure creating video preview"), 1);

    // The run ends while a replay is being shared, in a game that can't make videos.
    Panel_ShareReplay::m_Compressor = nullptr;
    Dialog().Object().SetActive(true);
    Dialog().Share(ShareReplayFlags::Local);
    StopRun();
    Settle();
    EXPECT_FALSE(Status().IsActiveAndEnabled());
}
