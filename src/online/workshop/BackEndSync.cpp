#include "online/workshop/BackEndSync.h"

#include <algorithm>
#include <limits>
#include <map>

#include "engine/core/Dice.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "online/client/TnManager.h"
#include "progress/Profile.h"

namespace BackEndSync {
namespace {

void SendNextMissing(const Ids& ids, const Ids& among, Send send) {
    static std::map<Send, std::string> lastSent;
    std::string& last = lastSent[send];
    const auto missing = FindInTurn(ids, last, [&](const std::string& id) { return !among.contains(id); });
    if (missing == ids.end()) return;
    last = *missing;
    send(last);
}

}  // namespace

void SendNextDifferences(const Ids& chosen, const Ids& confirmed, Send add, Send remove) {
    SendNextMissing(chosen, confirmed, add);
    SendNextMissing(confirmed, chosen, remove);
}

void Tell(Command::Action action, const std::string& id,
          std::function<void(const std::string& id)> onConfirmed) {
    if (!TnManager::IsSignedIn()) return;
    Command command(action, id);
    command.OnCommandFinished.Add([id, onConfirmed](const auto&...) { onConfirmed(id); });
    command.OnCommandFailed.Add(
        [id, onConfirmed](const Command&, const Command::Response&, long responseCode) {
            if (Command::IsRefusedForGood(responseCode)) onConfirmed(id);
        });
    TnManager::Send(std::move(command));
}

int CountWithOwn(int count, const std::string& id, const Ids& chosen, const Ids& confirmed) {
    if (chosen.contains(id) == confirmed.contains(id)) return count;
    if (chosen.contains(id)) return std::min(count, std::numeric_limits<int>::max() - 1) + 1;
    return std::max(count, 1) - 1;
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
