#pragma once

#include <string>

// Records which achievements the player has unlocked, and the counters (stats) behind them. While the player
// is signed in to the phone's game services, those decide what is unlocked; otherwise the profile does.
class AchievementData {
  public:
    // The numeric values are stored in profiles and name the text keys, so new achievements go to the end.
    enum class Achievement : int {
        BeatLevel_Tutorial,
        UnderBudget_FiftyPercent,
        HydraulicLevel_NoHydraulicsUsed,
        ShareReplay,
        BeatLevel_Workshop,
        BeatCampaign_Workshop,
        BeatLevel_Challenge,
        BeatCampaign_Challenge,
        CompleteMainAndChallengeWorlds,
        CompleteMainAndChallengeWorlds_UnderBudgetNoBreaks,
        PineMountains_Complete,
        PineMountains_UnderBudgetNoBreaks,
        Volcano_Complete,
        Volcano_UnderBudgetNoBreaks,
        Savanna_Complete,
        Savanna_UnderBudgetNoBreaks,
        Western_Complete,
        Western_UnderBudgetNoBreaks,
        ZenGardens_Complete,
        ZenGardens_UnderBudgetNoBreaks,
        Steampunk_Complete,
        Steampunk_UnderBudgetNoBreaks,
    };
    static constexpr int NUM_ACHIEVEMENTS = 22;  // all that Achievement lists

    static bool HasUnlocked(Achievement achievement);
    static void Unlock(Achievement achievement);
    static void SetStat(const std::string& name, int value);
    static int GetStat(const std::string& name);

    static std::string GetLocalizedName(Achievement achievement);
    static std::string GetLocalizedDescription(Achievement achievement);
};
