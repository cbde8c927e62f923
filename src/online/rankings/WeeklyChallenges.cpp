/*
 * Keeps the known weekly challenges in one list, sorted with the newest week first, and answers
 * questions about them. The list is requested at the start and once more late on a Sunday, when
 * UpdateManual notices that the week is about to end. Each reply is merged into the list, so a
 * failed or damaged one leaves it unchanged. Which challenge is live depends on the calendar, not
 * on the order of the list.
 */
#include "online/rankings/WeeklyChallenges.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/net/Http.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "online/client/ResponseData.h"
#include "online/rankings/Manifests.h"
#include "online/rankings/WeeklyChallengesCalendar.h"
#include "ui/GameUI.h"
#include "ui/menus/main/Panel_MainMenuNew.h"

namespace {

// Today's date in UTC. `isEnding` is true in the last 14 minutes before midnight. On a Sunday, the next
// challenge is published by then and is downloaded.
struct UtcToday {
    int dayOfMonth;
    bool isSunday;
    bool isEnding;
};

UtcToday ReadUtcToday() {
    using namespace std::chrono;
    // The clock is read once for all three values, so they can't come from different sides of
    // midnight.
    const auto now = WeeklyChallengesCalendar::Now();
    const auto day = WeeklyChallengesCalendar::DayOf(now);
    // `day` is midnight, so the difference is the time of day: 23:45:59 isn't ending yet, 23:46:00
    // is.
    return {static_cast<int>(static_cast<unsigned>(year_month_day(day).day())), weekday(day) == Sunday,
            now - day >= 23h + 46min};
}

// Searches by whichever field of the item is passed in, and returns nullptr if no challenge
// matches.
template <class Value>
WeeklyChallenges::Challenge FindChallenge(Value ResponseData::Item::*field, const Value& value) {
    const auto& all = WeeklyChallenges::GetAllWeeklyChallenges();
    const auto found = std::ranges::find(all, value, field);
    return found == all.end() ? nullptr : *found;
}

}  // namespace

void WeeklyChallenges::Init() {
    DownloadWeeklyChallenges();
    // The list was just requested, so UpdateManual doesn't have to do it again in these minutes.
    if (const UtcToday today = ReadUtcToday(); today.isEnding) m_LastForceDownloadDay = today.dayOfMonth;
}

void WeeklyChallenges::UpdateManual() {
    const UtcToday today = ReadUtcToday();
    // Allows one request per Sunday, however often this is called. The day of the month is enough
    // to tell, because two Sundays in a row never share it.
    if (!today.isSunday || !today.isEnding || today.dayOfMonth == m_LastForceDownloadDay) return;
    DownloadWeeklyChallenges();
    m_RefreshMainMenuAfterDownload = true;
    m_LastForceDownloadDay = today.dayOfMonth;
}

void WeeklyChallenges::DownloadWeeklyChallenges() {
    engine::Http::Get(Manifests::Address("weeklyChallenges.json"), [](const engine::HttpReply& reply) {
        const auto json =
            Manifests::ReadJson(reply, "Download weekly challenges failed: {0}", &engine::Json::IsArray);
        if (!json) return;
        engine::LogInfo("Download weekly challenges success");
        ReadManifest(*json);
        // Outside the main menu the flag stays set, so the refresh happens after a later download
        // that finds the menu open.
        if (!m_RefreshMainMenuAfterDownload || GameStateManager::GetState() != GameState::MAIN_MENU) return;
        GameUI::m_Instance->m_MainMenuNew->ForceWeeklyChallengeRefresh();
        m_RefreshMainMenuAfterDownload = false;
    });
}

// Adds only new weeks. Challenges that are already known stay, because others hold pointers to them and their
// pictures.
void WeeklyChallenges::ReadManifest(const engine::Json& manifest) {
    for (const engine::Json& entry : manifest.Items()) {
        if (!entry.IsObject()) continue;
        auto challenge = std::make_shared<ResponseData::Item>();
        challenge->PopulateWeeklyChallenge(entry);
        // Compares weeks, not ids. As each entry is added before the next is checked, a week that
        // appears twice in the manifest is also taken only once.
        if (!GetWeeklyChallengeByWeek(challenge->week)) m_WeeklyChallenges.push_back(std::move(challenge));
    }
    // GetNewestWeeklyChallenge depends on this order, since it takes the front of the list.
    std::ranges::stable_sort(m_WeeklyChallenges, std::greater(), &ResponseData::Item::week);
}

WeeklyChallenges::Challenge WeeklyChallenges::GetWeeklyChallengeByItemId(const std::string& itemId) {
    return FindChallenge(&ResponseData::Item::id, itemId);
}

WeeklyChallenges::Challenge WeeklyChallenges::GetWeeklyChallengeByWeek(int week) {
    return FindChallenge(&ResponseData::Item::week, week);
}

WeeklyChallenges::Challenge WeeklyChallenges::GetNewestWeeklyChallenge() {
    return IsDownloaded() ? m_WeeklyChallenges.front() : nullptr;
}

// Can differ from the newest challenge, which may be published before its week begins. Gives
// nullptr if the current week isn't in the list.
WeeklyChallenges::Challenge WeeklyChallenges::GetLiveWeeklyChallenge() {
    return GetWeeklyChallengeByWeek(WeeklyChallengesCalendar::GetWeekRelativeToBaseline());
}

bool WeeklyChallenges::IsAWeeklyChallenge(const std::string& itemId) {
    return GetWeeklyChallengeByItemId(itemId) != nullptr;
}

bool WeeklyChallenges::IsALiveWeeklyChallenge(const std::string& itemId) {
    const Challenge live = GetLiveWeeklyChallenge();
    return live && live->id == itemId;
}

bool WeeklyChallenges::CurrentLevelIsALiveWeeklyChallenge() {
    return GameManager::GetGameMode() == GameMode::WORKSHOP &&
           IsALiveWeeklyChallenge(GameManager::GetLevelId());
}

// "WC.12" becomes "12", and an id without the prefix is returned unchanged.
std::string WeeklyChallenges::ConvertWeeklyChallengeLevelId(const std::string& id) {
    return id.starts_with(LEVEL_ID_PREFIX) ? id.substr(LEVEL_ID_PREFIX.size()) : id;
}
