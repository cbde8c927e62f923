#include "online/workshop/BackEndSync.h"

#include <algorithm>

#include "engine/core/Dice.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "online/client/TnManager.h"
#include "progress/Profile.h"

namespace BackEndSync {
namespace {

void SendFirstMissing(const Ids& ids, const Ids& among, Send send) {
    const auto missing =
        std::ranges::find_if(ids, [&](const std::string& id) { return !among.contains(id); });
    if (missing != ids.end()) send(*missing);
}

}  // namespace

void SendFirstDifferences(const Ids& chosen, const Ids& confirmed, Send add, Send remove) {
    SendFirstMissing(chosen, confirmed, add);
    SendFirstMissing(confirmed, chosen, remove);
}

void Tell(Command::Action action, const std::string& id,
          std::function<void(const std::string& id)> onConfirmed) {
    if (!TnManager::IsSignedIn()) return;
    Command command(action, id);
    command.OnOutcome([id, onConfirmed](const std::string& failureMessage) {
        if (failureMessage.empty()) onConfirmed(id);
    });
    TnManager::Send(std::move(command));
}

void NoteAdded(Ids& confirmed, const std::string& id, const std::string& logLine) {
    if (!confirmed.insert(id).second) return;
    engine::LogInfo(logLine);
    Profile::Save();
}

void NoteRemoved(Ids& confirmed, const std::string& id, const std::string& logLine) {
    if (confirmed.erase(id) == 0) return;
    engine::LogInfo(logLine);
    Profile::Save();
}

float SpreadTimeAfter(int interval) {
    static engine::Dice dice(static_cast<uint32_t>(engine::Time::UtcTicks()));
    return engine::Time::UnscaledNow() + static_cast<float>(interval) +
           static_cast<float>(dice.Below(static_cast<size_t>(interval)));
}

}  // namespace BackEndSync
