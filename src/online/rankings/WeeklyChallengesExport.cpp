/*
 * Writes the loaded level as a zipped layout and then its picture, both named after the week, into
 * one folder of the persistent data directory. If the folder or the layout can't be written, the
 * export ends before a picture is made.
 */
#include "online/rankings/WeeklyChallengesExport.h"

#include <exception>
#include <string>

#include "engine/core/Log.h"
#include "foundation/GamePersistentPath.h"
#include "foundation/utils/Utils.h"
#include "online/workshop/WorkshopPreview.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"

namespace {

bool WriteLayout(const std::string& folder, const std::string& filename) {
    try {
        // Serializing and zipping are inside the try block, so an exception there is logged and
        // ends as false, like a failed write.
        const engine::Bytes layout = SandboxLayout::SerializeToProxies()->SerializeBinary();
        return Utils::WriteBytes(folder, filename, Utils::ZipPayload(layout));
    } catch (const std::exception& error) {
        engine::LogWarning(std::string("Caught exception in WeeklyChallengesExport::WriteLayout ") +
                           error.what());
        return false;
    }
}

}  // namespace

void WeeklyChallengesExport::Export(int week) {
    const std::string folder =
        engine::JoinPath(GamePersistentPath::GetPersistentDataDirectory(), SAVE_DIRECTORY);
    if (!engine::CreateFolder(folder))
        return engine::LogWarning("Could not create output directory: '" + folder + "'");
    if (!WriteLayout(folder, std::to_string(week) + SAVE_EXTENSION)) return;
    // This has to come before the write, which takes the picture from m_PreviewBytes.
    WorkshopPreview::Create();
    Utils::WriteBytes(folder, std::to_string(week) + ".png", WorkshopPreview::m_PreviewBytes);
}
