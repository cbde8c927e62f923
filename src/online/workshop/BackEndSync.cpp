/*
 * Compares the player's choices with the confirmed list and sends at most one addition and one
 * removal per round. Calls made while signed in are remembered in memory until ConfirmAdded or
 * ConfirmRemoved reports the same kind of call for that id.
 */
#include "online/workshop/BackEndSync.h"

#include <algorithm>
#include <limits>
#include <map>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "online/client/TnManager.h"
#include "progress/Profile.h"

namespace BackEndSync {
namespace {

// For each id the last call that isn't confirmed yet, true if it was to add the id. Until such a call is
// confirmed, nobody knows what the service has stored, so the player's choice is sent again.
using PendingCalls = std::map<std::string, bool>;

PendingCalls& GetPendingCalls(const Ids& confirmed) {
    // The address of the confirmed list is the key, so callers must pass the same long-lived
    // object each time, not a copy.
    static std::map<const Ids*, PendingCalls> calls;
    return calls[&confirmed];
}

void RemovePendingCall(const Ids& confirmed, const std::string& id, bool adds) {
    PendingCalls& calls = GetPendingCalls(confirmed);
    // A late answer to an earlier call of the other kind must not clear the newer one, so the kind
    // is compared too.
    if (const auto call = calls.find(id); call != calls.end() && call->second == adds) calls.erase(call);
}

void SendNext(const Ids& ids, Send send, PendingCalls& calls, bool adds) {
    // Each send function has its own place in the rotation, so additions and removals advance
    // independently.
    static std::map<Send, std::string> lastSent;
    std::string& last = lastSent[send];
    const auto next = FindNextRoundRobin(ids, last, [](const std::string&) { return true; });
    if (next == ids.end()) return;
    last = *next;
    // Noted before sending, so that a confirmation arriving during the call already finds the
    // entry.
    if (TnManager::IsSignedIn()) calls[last] = adds;
    send(last);
}

}  // namespace

void SendNextDifferences(const Ids& chosen, const Ids& confirmed, Send add, Send remove) {
    PendingCalls& calls = GetPendingCalls(confirmed);
    Ids missing = chosen, surplus = confirmed;
    for (const auto& [id, adds] : calls) surplus.insert(id);
    // An id in both lists is still sent if a call is open. If its removal was sent and the player
    // then chose it again, the addition goes out although the id still counts as confirmed.
    std::erase_if(missing, [&](const auto& id) { return confirmed.contains(id) && !calls.contains(id); });
    std::erase_if(surplus, [&](const auto& id) { return chosen.contains(id); });
    SendNext(missing, add, calls, true);
    SendNext(surplus, remove, calls, false);
}

void SendChange(Command::Action action, const std::string& id,
                std::function<void(const std::string& id)> onConfirmed) {
    if (!TnManager::IsSignedIn()) return;
    Command command(action, id);
    command.OnCommandFinished.Add([id, onConfirmed](const auto&...) { onConfirmed(id); });
    command.OnCommandFailed.Add(
        [id, onConfirmed](const Command&, const Command::Response&, long responseCode) {
            if (Command::IsPermanentFailure(responseCode)) onConfirmed(id);
        });
    TnManager::Send(std::move(command));
}

int AdjustCount(int count, const std::string& id, const Ids& chosen, const Ids& confirmed) {
    // With a count of 5, an unconfirmed endorsement shows 6 and an unconfirmed withdrawal 4. The
    // limits below prevent overflow and keep a withdrawal from 0 at 0.
    if (chosen.contains(id) == confirmed.contains(id)) return count;
    if (chosen.contains(id)) return std::min(count, std::numeric_limits<int>::max() - 1) + 1;
    return std::max(count, 1) - 1;
}

void ConfirmAdded(Ids& confirmed, const std::string& id, const std::string& logLine) {
    RemovePendingCall(confirmed, id, true);
    if (!confirmed.insert(id).second) return;
    engine::LogInfo(logLine);
    Profile::Save();
}

void ConfirmRemoved(Ids& confirmed, const std::string& id, const std::string& logLine) {
    RemovePendingCall(confirmed, id, false);
    if (confirmed.erase(id) == 0) return;
    engine::LogInfo(logLine);
    Profile::Save();
}

float GetNextTimeWithJitter(int interval) {
    static engine::Random random(static_cast<uint32_t>(engine::Time::UtcTicks()));
    return engine::Time::UnscaledNow() + static_cast<float>(interval) +
           static_cast<float>(random.Below(static_cast<size_t>(interval)));
}

}  // namespace BackEndSync
