#include "saves/RecoveryCopy.h"

#include <algorithm>
#include <cerrno>
#include <optional>
#include <string_view>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/text/Texts.h"
#include "foundation/Localize.h"
#include "foundation/PendingPopUps.h"
#include "foundation/utils/Utils.h"
#include "level/Sandbox.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "saves/SaveRetryQueue.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "view/ScreenMessage.h"

namespace {

// These bytes follow the level in the file of a copy. A file that the player saves doesn't end in them,
// whatever its name.
constexpr std::string_view LevelCopyMarker = "copy kept by the game";

std::string BridgeCopyPath(const std::string& directory) {
    return BridgeSaveSlots::GetSlotPathAndFilename(directory, directory + RecoveryCopy::BRIDGE_EXTENSION);
}

// Also compares with the autosaved bridge in the cloud, which another device may have saved.
bool IsOlderThanAutosave(const std::string& directory) {
    const std::string autosave = BridgeSaveSlots::GetReservedSlotFilename(directory, ReservedSlot::AUTOSAVE);
    const int64_t written = SaveRetryQueue::LastWriteTicks(BridgeCopyPath(directory));
    const std::string path = BridgeSaveSlots::GetSlotPathAndFilename(directory, autosave);
    return SaveRetryQueue::LastWriteTicks(path) > written ||
           BridgeSaveSlots::IsNewerInCloud(autosave, written);
}

bool IsLevelCopy(const std::string& path) {
    engine::Bytes file;
    const engine::FileResult result = engine::ReadFile(path, file);
    // The player may delete the copy after opening it. What he opened was one all the same.
    if (!result) return result.error == ENOENT;
    return std::string_view(reinterpret_cast<const char*>(file.data()), file.size())
        .ends_with(LevelCopyMarker);
}

// A path that no other level has, so that the copy never replaces a level that the player has saved.
std::string NewLevelPath() {
    const std::string& open = Sandbox::m_CurrentLayoutName;
    const std::string name =
        Localize::Get("UI_UNSAVED_LEVEL", open.empty() ? Localize::Get("UI_NEW_SANDBOX_LAYOUT")
                                                       : RecoveryCopy::OriginalName(open));
    std::string path = SandboxLayout::GetLocalPath(name);
    for (int number = 2; engine::FileExists(path); number++)
        path = SandboxLayout::GetLocalPath(name + " " + std::to_string(number));
    return path;
}

}  // namespace

bool RecoveryCopy::IsDue(bool isGoodMoment) {
    constexpr float IntervalSeconds = 5.0f;
    m_SecondsSinceDue += engine::Time::UnscaledFrameTime();
    if (!isGoodMoment || m_SecondsSinceDue < IntervalSeconds) return false;
    m_SecondsSinceDue = 0.0f;
    return true;
}

void RecoveryCopy::WriteBridge() {
    const std::string directory = BridgeSaveSlots::GetDirectoryForSaveSlot();
    BridgeSaveSlotData slot = BridgeSaveSlots::Create(directory, directory);
    BridgeSaveSlots::StoreCurrentBridge(slot);
    const std::string path = BridgeCopyPath(directory);
    if (path.empty() || slot.m_Bridge == m_LastWritten) return;
    SaveRetryQueue::Write(path, slot.SerializeBinary());
    m_LastWritten = std::move(slot.m_Bridge);
}

bool RecoveryCopy::RecoverBridge(const std::string& directory) {
    const std::optional<BridgeSaveSlotData> copy = BridgeSaveSlots::Load(BridgeCopyPath(directory));
    if (!copy || IsOlderThanAutosave(directory) || !Bridge::ClearAndLoadBinary(copy->m_Bridge)) return false;
    Budget::MaybeApplyForcedBudgets(copy->m_UsingUnlimitedBudget, copy->m_UsingUnlimitedMaterials);
    PendingPopUps::Add({[] { return Localize::Get("UI_BRIDGE_RECOVERED"); }, true});
    return true;
}

void RecoveryCopy::DeleteBridge(engine::AsyncSave::Precondition precondition) {
    m_LastWritten = BridgeSave::SerializeBinary();
    if (const std::string path = BridgeCopyPath(BridgeSaveSlots::GetDirectoryForSaveSlot()); !path.empty())
        SaveRetryQueue::Delete(path, std::move(precondition));
}

void RecoveryCopy::WriteLevel() {
    if (!Sandbox::m_UnsavedChanges) return;
    BridgeTrace::ShowWholeFill();
    engine::Bytes level = SandboxLayout::SerializeToProxies()->SerializeBinary();
    if (m_LevelPath.empty())
        m_LevelPath = NewLevelPath();
    else if (level == m_LastWritten)
        return;
    m_LastWritten = level;
    level.insert(level.end(), LevelCopyMarker.begin(), LevelCopyMarker.end());
    SaveRetryQueue::Write(m_LevelPath, std::move(level));
}

void RecoveryCopy::DeleteLevel() {
    const std::string path = std::exchange(m_LevelPath, "");
    // The player may have saved a level of his own under the copy's name.
    if (!path.empty() && IsLevelCopy(path)) SaveRetryQueue::Delete(path);
}

bool RecoveryCopy::IsOfOpenLevel(const std::string& displayName) {
    return !m_LevelPath.empty() && m_LevelPath == SandboxLayout::GetLocalPath(displayName);
}

// Also understands "Canyon (unsaved) 2". The copy got its name in the language that the player had then.
std::string RecoveryCopy::OriginalName(const std::string& displayName) {
    for (const std::string& text : engine::Texts::GetInAllLanguages("UI_UNSAVED_LEVEL")) {
        const std::string ending = Utils::ReplaceAll(text, "{0}", "");
        const size_t position = displayName.rfind(ending);
        const bool hasEnding =
            position != 0 && position != std::string::npos &&
            displayName.find_first_not_of(" 0123456789", position + ending.size()) == std::string::npos;
        // The player may have given that name himself.
        if (hasEnding && IsLevelCopy(SandboxLayout::GetLocalPath(displayName)))
            return displayName.substr(0, position);
    }
    return displayName;
}

std::string RecoveryCopy::FindLevel() {
    const SaveSlotMetaData::List levels = SaveSlotMetaData::GetLocalLayouts();
    const auto isWaiting = [&](const SaveSlotMetaData& slot) {
        const std::string& name = slot.m_DisplayName;
        const std::string original = OriginalName(name);
        if (name == Sandbox::m_CurrentLayoutName || IsOfOpenLevel(name) || name == original) return false;
        // A game that was killed again after the player had opened a copy has left a second one. The first
        // stays when the level is saved from the second.
        return std::ranges::none_of(levels, [&](const SaveSlotMetaData& level) {
            return level.m_DisplayName == original && level.m_LastModifiedTicks > slot.m_LastModifiedTicks;
        });
    };
    SaveSlotMetaData latest;
    for (const SaveSlotMetaData& slot : levels)
        if (slot.m_LastModifiedTicks > latest.m_LastModifiedTicks && isWaiting(slot)) latest = slot;
    return latest.m_DisplayName;
}

void RecoveryCopy::ShowRecoveredLevelMessage() {
    static bool wasShown = false;
    if (std::exchange(wasShown, true)) return;
    if (const std::string name = FindLevel(); !name.empty())
        ScreenMessage::Show(ScreenMessageLocation::TOP_CENTER, Localize::Get("UI_UNSAVED_LEVEL_WAITS", name),
                            10.0f);
}
