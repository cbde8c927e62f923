/*
 * Builds two paths to the same subfolder, the real one, which it also tries to create, and a
 * censored one for display, and raises the capture quality from LOW to HIGH.
 */
#include "view/Replays.h"

#include "foundation/GamePersistentPath.h"
#include "foundation/utils/Utils.h"

void Replays::Init() {
    CreateReplayMovieDirectory();
    m_ReplayQuality = AsyncCaptureQuality::HIGH;
}

void Replays::CreateReplayMovieDirectory() {
    m_Path = engine::JoinPath(GamePersistentPath::GetPersistentDataDirectory(), REPLAYS_DIRECTORY);
    Utils::TryToCreateDirectory(m_Path);
    m_PathForPublicDisplay =
        engine::JoinPath(GamePersistentPath::GetCensoredPersistentDataDirectory(), REPLAYS_DIRECTORY);
}
