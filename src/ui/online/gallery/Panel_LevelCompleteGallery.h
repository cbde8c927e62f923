#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "online/client/Command.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
namespace ResponseData {
struct GalleryItem;
}
class GallerySlot;
class GalleryThumbnailPlayer;

// Up to three other players' replays of the level that was just passed. They appear together, once all their
// pictures have arrived. In this edition, Panel_LevelComplete keeps the panel hidden.
class Panel_LevelCompleteGallery : public engine::Component {
    FIELDS(Panel_LevelCompleteGallery)
    using Slots = std::vector<engine::Ref<GallerySlot>>;

    // Added to the ids of workshop levels here, to tell them from those of campaign levels.
    static constexpr std::string_view WORKSHOP_ITEM_LEVEL_ID_PREFIX = "WI.";
    static constexpr size_t MAX_SLOTS = 3;

    engine::Ref<engine::SceneObject> m_SlotPrefab, m_WaitAnimation, m_Root, m_HiddenText;
    engine::Ref<engine::Label> m_HeaderText, m_NoReplaysText;
    engine::Ref<engine::Button> m_HideButton, m_GalleryButton;
    engine::Ref<engine::SceneObject> m_EyeOn, m_EyeOff;
    engine::Ref<GalleryThumbnailPlayer> m_ThumbnailPlayer;

    void Created() override;
    void Update() override;

    void Download(const std::string& levelId);  // called as soon as a level is passed, before Open
    void HideWaitAndNoReplays() { ShowState(State::Idle); }
    void Open();
    void Close();
    void Load(const std::string& levelId);  // from m_Cache or from the service
    void DestroySlots();  // only hides the slots, because m_Cache keeps them for the next time

    const Slots& ShownSlots() const { return m_Slots; }
    static bool HideOtherPlayerSolutions();
    static Command GetDownloadThreeCommand(const std::string& levelId);

  private:
    enum class State { Idle, Waiting, NoReplays, Failed };

    void ShowState(State state);
    void RefreshHideButtonImage();
    void OnHide();
    void OnGallery();
    void OnHoverChange(GallerySlot& slot, bool hover);

    void LoadFromCache(const std::string& levelId);
    void LoadAsync(const std::string& levelId);
    bool AcceptReply(const Command& command);
    void DownloadThreeComplete(const Command& command, const Command::Response& responseData);
    void DownloadThreeFailed(const Command& command);
    void CreatePendingSlot(const std::shared_ptr<ResponseData::GalleryItem>& entry);
    bool AllPendingSlotsHaveVideoPreviewLoaded() const;
    void TransferPendingSlotsToSlots();

    Slots m_Slots, m_PendingSlots;
    std::map<std::string, Slots> m_Cache;  // by level id, including its prefix
    std::string m_LevelId;                 // including its prefix
    State m_State = State::Idle;
    bool m_WaitingForDownload = false;
};
