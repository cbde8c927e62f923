/*
 * Moves level records between memory, the local save folder and the cloud. Saving encodes the
 * level, checks that the bytes can be decoded again, starts the upload if there is a cloud, and
 * then starts the local write through SaveRetryQueue. Asynchronous loading picks the cloud or the
 * disk and passes the bytes from either to LayoutRequest::Answer. Exceptions from decoding are
 * caught here and become null, false or a call of the failure callback. RefreshSlotMetaData
 * rebuilds the shared list of levels from both places.
 */
#include <cerrno>
#include <stdexcept>

#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "foundation/FileErrors.h"
#include "foundation/GamePersistentPath.h"
#include "foundation/Localize.h"
#include "foundation/Serialize.h"
#include "foundation/utils/Utils.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/platform/MobileServices.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "saves/SaveRetryQueue.h"
#include "ui/GameUI.h"
#include "ui/popups/Panel_Status.h"

using engine::Bytes;

// The part of SandboxLayout for files: saving, loading, deleting and listing them.

namespace {

// Can be applied twice without harm: "Hill" and "Hill.layout" both become "Hill.layout".
std::string WithExtension(const std::string& name, std::string_view extension) {
    return name.ends_with(extension) ? name : name + std::string(extension);
}

std::string FileNameOf(const std::string& path) {
    // Without a slash, rfind returns npos, and npos + 1 wraps around to 0, so a bare name comes
    // back whole.
    return path.substr(path.rfind('/') + 1);
}

// Throws when the file can't be read, so that TryOrWarn handles a missing file and damaged content
// in the same way.
Bytes ReadLayoutBytes(const std::string& file) {
    std::optional<Bytes> bytes = engine::ReadFile(file);
    if (!bytes) throw std::runtime_error("Could not read file " + FileNameOf(file));
    // `*bytes` is an lvalue, so without the move the whole file would be copied.
    return std::move(*bytes);
}

// The callers have to catch what the record's constructor throws. They do it through TryOrWarn or
// IsValidLayout.
SandboxLayout::Layout DecodeLayout(const Bytes& bytes) {
    size_t offset = 0;
    return std::make_shared<SandboxLayoutData>(bytes, offset);
}

// Returns the result of `action`. If it throws, logs a warning and returns an empty value.
template <class Action>
auto TryOrWarn(std::string_view warning, Action action) -> decltype(action()) {
    try {
        return action();
    } catch (const std::exception& error) {
        engine::LogWarning("Caught exception in " + std::string(warning) + " " + error.what());
        // The empty value follows from the type of the action's result: null for a Layout, false
        // for a bool. That type therefore needs a default constructor.
        return decltype(action())();
    }
}

// Decodes the whole record only to see whether that works. Save applies it to new bytes, and
// WriteLayout hands it to RenameIfDamaged for the file at the path.
bool IsValidLayout(const Bytes& bytes) {
    try {
        return DecodeLayout(bytes) != nullptr;
    } catch (const std::exception&) {
        return false;
    }
}

// `write` is either SaveRetryQueue::Write or WriteWithoutRetry, so the two must keep the same
// signature. Default arguments don't exist when calling through the reference, which is why the
// precondition is given explicitly.
engine::AsyncSave WriteLayout(decltype(SaveRetryQueue::Write)& write, const std::string& path, Bytes bytes) {
    if (path.empty()) return engine::FileResult{EINVAL};  // no file can have the level's name
    // The precondition stays with a queued file, and is passed along again each time the write is
    // retried.
    return write(path, std::move(bytes), Utils::RenameIfDamaged(path, IsValidLayout))
        .Then([path](engine::FileResult result) {
            if (!result) engine::LogWarning("Failed to write " + path + ": " + result.ErrorMessage());
        });
}

// One call of LoadAsync. Only the request with the id `latest` is answered.
struct LayoutRequest {
    // LoadAsync increments this before using it, so the first request has the id 1.
    static inline int latest = 0;

    int id;
    std::string key;
    SandboxLayout::LoadCallback callback;
    std::function<void(engine::FileResult)> failed;

    void Answer(const Bytes& bytes) const {
        // Empty bytes are never decoded and count as damaged. The callback runs inside TryOrWarn,
        // so an exception from it also ends in `failed`.
        const bool isLoaded = !bytes.empty() && TryOrWarn("SandboxLayoutLoadProcessBytes:", [&] {
            callback(key, DecodeLayout(bytes));
            return true;
        });
        if (!isLoaded) failed(FileErrors::Damaged);
    }
};

void CloseCloudStatus() {
    Panel_Status& dialog = *GameUI::m_Instance->m_Status;
    if (dialog.Object().IsActiveInTree()) dialog.Close();
}

void LoadLayoutFromCloud(const LayoutRequest& request) {
    // This differs from LayoutRequest::latest when a local load follows a cloud load. If request 2
    // opened the dialog and request 3 reads a local file, the answer to 2 still closes the dialog,
    // but its level isn't passed on. If 1 and 2 both went to the cloud, the answer to 1 leaves the
    // dialog open for 2.
    static int latestInCloud = 0;  // id of the request whose dialog is open
    latestInCloud = request.id;
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_LOADING_LAYOUT_FROM_CLOUD"));
    // The request is captured by value, because the one in LoadAsync is gone when the answer comes
    // later.
    GooglePlayServicesCloudSave::LoadAsync(
        request.key, [request](engine::CloudStatus status, const Bytes& bytes) {
            if (request.id == latestInCloud) CloseCloudStatus();
            // Tested only after closing the dialog, which would otherwise stay open when the cloud
            // reports an error.
            if (status != engine::CloudStatus::Success) return;
            const Bytes copy = bytes;  // `bytes` may refer to the buffer that the next line replaces
            GooglePlayServicesCloudSave::SetBytesForTrackedSaveGameMetaData(request.key, copy);
            // An outdated answer has still updated the tracked bytes above. It just isn't given to
            // its callback.
            if (request.id == LayoutRequest::latest) request.Answer(copy);
        });
}

}  // namespace

std::string SandboxLayout::GetSavePath() {
    return engine::JoinPath(GamePersistentPath::GetPersistentDataDirectory(), SAVE_DIRECTORY);
}

std::string SandboxLayout::GetLocalPath(const std::string& name) {
    return Utils::SavePathForName(GetSavePath(), name, SAVE_EXTENSION);
}

std::string SandboxLayout::AddFileExtension(const std::string& name) {
    return WithExtension(name, SAVE_EXTENSION);
}

std::string SandboxLayout::AddLegacyFileExtension(const std::string& name) {
    return WithExtension(name, SAVE_EXTENSION_LEGACY);
}

engine::AsyncSave SandboxLayout::Save(const std::string& filename, const std::string& displayName) {
    const std::string path = GetLocalPath(displayName);
    if (path.empty()) {
        engine::LogWarning("No file can be called '" + displayName + "'");
        return engine::FileResult{EINVAL};
    }
    // The return type is spelled out because the lambda returns both a FileResult and an
    // AsyncSave, which the compiler couldn't deduce as one type.
    return TryOrWarn("SandboxLayoutData::Save", [&]() -> engine::AsyncSave {
        // Pieces of a traced bridge that haven't appeared yet wouldn't be saved.
        BridgeTrace::ShowWholeFill();
        const Bytes bytes = SerializeToProxies()->SerializeBinary();
        // Has to come before the upload and the write, so that undecodable bytes replace neither
        // the cloud's copy nor the local file.
        if (!IsValidLayout(bytes)) return engine::FileResult{E2BIG};  // too many objects to be opened again
        if (MobileServices::IsCloudSaveAvailable())
            GooglePlayServicesCloudSave::SaveAsync(filename, displayName, bytes);
        // The outcome of the upload started above isn't part of this result.
        return WriteLayout(SaveRetryQueue::WriteWithoutRetry, path, bytes);
    });
}

engine::AsyncSave SandboxLayout::Write(const std::string& filename, std::span<const uint8_t> bytes) {
    // The bytes are copied here, so the caller's span only has to last for this call.
    return WriteLayout(SaveRetryQueue::Write, Utils::SafeJoinPath(GetSavePath(), filename),
                       {bytes.begin(), bytes.end()});
}

engine::AsyncSave SandboxLayout::Delete(const std::string& filename, const std::string& displayName) {
    // The listed name may be the key of a copy in the cloud. Then the local file has the level's display
    // name.
    const std::string listed = GetLocalPath(filename);
    const std::string path = engine::FileExists(listed) ? listed : GetLocalPath(displayName);
    return SaveRetryQueue::Delete(path).Then([path, filename](bool isDeleted) {
        if (!isDeleted || engine::FileExists(path)) return;  // it may have been saved again since
        if (MobileServices::IsCloudSaveAvailable()) GooglePlayServicesCloudSave::DeleteAsync(filename);
        RemoveSlotMetaData(filename);
    });
}

SandboxLayout::Layout SandboxLayout::Load(const std::string& path, const std::string& name) {
    const std::string file = Utils::SavePathForName(path, name, SAVE_EXTENSION);
    // A shipped level may only exist in the old format. The caller tries that next, so this isn't worth a
    // warning.
    if (path.starts_with(engine::ContentPath("")) && !engine::FileExists(file)) return nullptr;
    // For a missing file outside the shipped content, ReadLayoutBytes throws, which gives a
    // warning and null.
    return TryOrWarn("SandboxLayoutData::Load", [&] { return DecodeLayout(ReadLayoutBytes(file)); });
}

SandboxLayout::Layout SandboxLayout::LoadLegacy(const std::string& path, const std::string& name) {
    const std::string file = Utils::SavePathForName(path, name, SAVE_EXTENSION_LEGACY);
    // A missing file gives null silently, while one that exists but can't be parsed also logs a
    // warning. The old format is JSON, so DecodeLayout can't read it.
    if (!engine::FileExists(file)) return nullptr;
    return TryOrWarn("SandboxLayoutData::LoadLegacy", [&] {
        return std::make_shared<SandboxLayoutData>(
            Common::File::Serialize::ReadFromJsonFile<SandboxLayoutData>(file));
    });
}

void SandboxLayout::LoadAsync(const std::string& path, const std::string& filename,
                              const std::string& displayName, LoadCallback callback,
                              std::function<void(engine::FileResult)> failed) {
    // Raising `latest` outdates all earlier requests at once, even if this one is read from the
    // disk. The key needs the extension, because levels in the cloud are recognised by it.
    const LayoutRequest request{++LayoutRequest::latest, AddFileExtension(filename), std::move(callback),
                                std::move(failed)};
    std::string file = Utils::SavePathForName(path, displayName, SAVE_EXTENSION);
    // Lists show names without the spaces at their end, but the file's name may have them.
    if (const std::string listed = Utils::SavePathForName(path, filename, SAVE_EXTENSION);
        !engine::FileExists(file) && engine::FileExists(listed))
        file = listed;

    // The cloud's copy is compared with the time of `file`, so the choice between the two local
    // names has to be made before this.
    if (MobileServices::IsCloudSaveAvailable() &&
        MobileServices::ShouldLoadFromCloud(request.key, Utils::GetLastModifiedDateTimeUtc(file)))
        return LoadLayoutFromCloud(request);
    Bytes bytes;
    // From here on, one of the two functions is called before LoadAsync returns. An empty file is
    // read successfully and then reported as damaged by Answer, while a failed read passes on its
    // own result.
    const engine::FileResult result = engine::ReadFile(file, bytes);
    if (result) return request.Answer(bytes);
    engine::LogWarning("Caught exception in SandboxLayoutData::LoadAsync Could not read file " +
                       FileNameOf(file));
    request.failed(result);
}

std::vector<std::string> SandboxLayout::GetLayoutFileInfos() {
    return engine::ListFiles(GetSavePath(), SAVE_EXTENSION);
}

void SandboxLayout::RefreshSlotMetaData() {
    // The cloud's entries come first, so they win over local files of the same name.
    m_SlotMetaData = SaveSlotMetaData::GetLayoutsInCloud();
    const bool hasCloud = MobileServices::IsCloudSaveAvailable();
    for (SaveSlotMetaData& local : SaveSlotMetaData::GetLocalLayouts()) {
        // For "Hill" followed by two spaces, the last other character is at 3, and erasing from 4
        // leaves "Hill". If there are only spaces, npos + 1 is 0 and the name becomes empty.
        // m_Filename keeps its spaces, so the file can still be found.
        local.m_DisplayName.erase(local.m_DisplayName.find_last_not_of(' ') + 1);
        // A copy in the cloud may have another file name than the local file, so with a cloud the
        // display names are compared, too. Without one, local files whose names differ only in
        // spaces at the end all stay listed.
        if (hasCloud && SlotExistsUsingDisplayName(local.m_DisplayName)) continue;
        if (!SaveSlotMetaData::FilenameExistsInSlotInfos(local.m_Filename, m_SlotMetaData))
            m_SlotMetaData.push_back(std::move(local));
    }
}

bool SandboxLayout::SlotExistsUsingDisplayName(std::string_view displayName) {
    return SaveSlotMetaData::DisplayNameExistsInSlotInfos(displayName, m_SlotMetaData);
}

void SandboxLayout::RemoveSlotMetaData(std::string_view filename) {
    // Compares file names, so another level with the same display name keeps its entry.
    std::erase_if(m_SlotMetaData, [&](const SaveSlotMetaData& slot) { return slot.m_Filename == filename; });
}
