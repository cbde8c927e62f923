/*
 * Turns what happens in a level into JSON records and hands them to m_Sink. The public level
 * methods pick an event name and the values that belong to it, SendLevelEvent wraps these in a
 * record, and SendCustomEvent is the single exit to the sink. While no sink is set, records are
 * still built but then dropped.
 */
#include "game/CustomEvents.h"

#include <vector>

#include "game/Version.h"

namespace {

using EventValues = std::vector<engine::Json::Member>;

// The fields are added in the order Id, the event's own values, Version. Without values the record
// holds just Id and Version.
void SendLevelEvent(std::string_view name, const std::string& levelName, const EventValues& values = {}) {
    engine::Json record = engine::Json::NewObject();
    record.Add("Id", levelName);
    for (const auto& [key, value] : values) record.Add(key, value);
    record.Add("Version", Version::m_BuildNumber);
    CustomEvents::SendCustomEvent(name, record);
}

// Shared by campaign and workshop, so that both pass events carry the same keys.
EventValues ValuesOfPass(int budget, int seconds, bool underBudget, bool noBreaks) {
    return {{"Budget", budget},
            {"NumSecondsToSolve", seconds},
            {"UnderBudgetFlag", underBudget},
            {"NoBreaksFlag", noBreaks}};
}

}  // namespace

void CustomEvents::SendLevelSimulated(const std::string& levelName) {
    SendLevelEvent("LevelSimulatedCampaign", levelName);
}

void CustomEvents::SendLevelPassed(const std::string& levelName, int budget, int numSecondsToSolve,
                                   bool underBudget, bool noBreaks) {
    SendLevelEvent("LevelPassedCampaign", levelName,
                   ValuesOfPass(budget, numSecondsToSolve, underBudget, noBreaks));
}

void CustomEvents::SendLevelFailed(const std::string& levelName, int numSecondsToFail) {
    // A failure after 42 seconds puts NumSecondsToFail with 42 between Id and Version.
    SendLevelEvent("LevelFailedCampaign", levelName, {{"NumSecondsToFail", numSecondsToFail}});
}

void CustomEvents::SendLevelHang(const std::string& levelName, int numSecondsToHang) {
    SendLevelEvent("LevelHangCampaign", levelName, {{"NumSecondsToHang", numSecondsToHang}});
}

void CustomEvents::SendWorkShopLevelSimulated(const std::string& levelName) {
    SendLevelEvent("LevelSimulatedWorkshop", levelName);
}

void CustomEvents::SendWorkShopLevelPassed(const std::string& levelName, int budget, int numSecondsToSolve,
                                           bool underBudget, bool noBreaks) {
    SendLevelEvent("LevelPassedWorkshop", levelName,
                   ValuesOfPass(budget, numSecondsToSolve, underBudget, noBreaks));
}

void CustomEvents::SendCustomEvent(std::string_view name, const engine::Json& record) {
    if (m_Sink) m_Sink(name, record);
}
