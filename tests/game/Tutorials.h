/*
 * Gives tests a game with or without tutorial layouts, by pointing it at a private copy of the
 * levels beside links to the other content, so the shipped levels stay untouched.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Files.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"

// From now on the game has layouts for both tutorials, or for neither, whatever is really shipped.
inline void ShipTutorials(bool shipped) {
    namespace fs = std::filesystem;
    const fs::path levels = Campaign::GetLevelsPath(), content = fs::path(testing::TempDir()) / "content";
    // True only when the folder is new, so the copy is made once and later calls just add or
    // remove layouts.
    if (fs::create_directory(content)) {
        fs::copy(levels, content / "Levels");
        for (const fs::directory_entry& entry : fs::directory_iterator(fs::absolute(levels).parent_path()))
            if (const fs::path name = entry.path().filename(); name != "Levels")
                fs::create_symlink(entry, content / name);
        engine::SetShippedFolder(content);
    }
    for (const TutorialType type : {TutorialType::Basic, TutorialType::Hydraulics}) {
        // An existing layout is kept, and removing a missing one is no error, so repeated calls
        // are harmless.
        const fs::path layout = content / "Levels" / CampaignTutorial::GetLayoutFilename(type);
        if (shipped)
            fs::copy(content / "Levels/FirstBridge.layout", layout, fs::copy_options::skip_existing);
        else
            fs::remove(layout);
    }
}
