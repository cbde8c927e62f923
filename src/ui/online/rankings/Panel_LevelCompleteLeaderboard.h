#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "online/client/ResponseData.h"

// The ranks of the level just passed. It fetches none yet.
class Panel_LevelCompleteLeaderboard : public engine::Component {
    FIELDS(Panel_LevelCompleteLeaderboard)
    void OnRefresh() {}
    void ForceRefresh() {}
    void OnUploadScoreSuccess(const std::string& /*levelId*/,
                              const ResponseData::LeaderboardSubmitScoreResponse*) {}
    void Close() {}
};
