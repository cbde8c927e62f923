#pragma once

#include <algorithm>
#include <functional>
#include <set>
#include <string>

#include "online/client/Command.h"

// Tells the web service which levels and campaigns the player has endorsed, and which authors the player
// follows. Such a choice takes effect on the device at once. The profile keeps a second list of what the
// service has confirmed, and the differences are sent a few at a time. After a failed call the choice is sent
// again in any case, because the service may have acted on the call although its answer was lost.
namespace BackEndSync {

using Ids = std::set<std::string>;
using Send = void (*)(const std::string& id);

// Calls `add` for one id that the service lacks, and `remove` for one that it should no longer have.
void SendNextDifferences(const Ids& chosen, const Ids& confirmed, Send add, Send remove);
// Finds the next element after `last` that fits, and starts again at the beginning after the last one. That
// way an id that keeps failing doesn't hold up the others.
template <class Sorted, class Fits>
auto FindNextRoundRobin(Sorted& all, const std::string& last, Fits fits) {
    const auto next = std::find_if(all.upper_bound(last), all.end(), fits);
    return next == all.end() ? std::find_if(all.begin(), all.end(), fits) : next;
}
// Sends a command about `id`, unless nobody is signed in. `onConfirmed` is called on success, and also if the
// service refuses the command for good, since trying again would be pointless. After other failures it isn't
// called.
void SendChange(Command::Action action, const std::string& id,
                std::function<void(const std::string& id)> onConfirmed);
// How many players have endorsed `id`: the service's count, corrected by the player's own choice if the
// service hasn't confirmed that yet.
int AdjustCount(int count, const std::string& id, const Ids& chosen, const Ids& confirmed);
// Record in the profile's second list what the service has confirmed. Only changes are logged and saved.
void ConfirmAdded(Ids& confirmed, const std::string& id, const std::string& logLine);
void ConfirmRemoved(Ids& confirmed, const std::string& id, const std::string& logLine);

// One to two times `interval` (in seconds) from now, in unscaled time. It is random so that players don't all
// call at once.
float GetNextTimeWithJitter(int interval);

}  // namespace BackEndSync
