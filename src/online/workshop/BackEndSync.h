#pragma once

#include <algorithm>
#include <functional>
#include <set>
#include <string>

#include "online/client/Command.h"

// Endorsing and following take effect on the device at once. The profile keeps a second list of what the
// service has confirmed, and the difference is sent a little at a time. So is the player's choice after a
// call that failed, because only its answer may have been lost.
namespace BackEndSync {

using Ids = std::set<std::string>;
using Send = void (*)(const std::string& id);

// One id that the service lacks, and one that it has too many.
void SendNextDifferences(const Ids& chosen, const Ids& confirmed, Send add, Send remove);
// The next after `last` in a sorted container, and after the end the first: what fails again and again holds
// up nothing else.
template <class Sorted, class Fits>
auto FindInTurn(Sorted& all, const std::string& last, Fits fits) {
    const auto next = std::find_if(all.upper_bound(last), all.end(), fits);
    return next == all.end() ? std::find_if(all.begin(), all.end(), fits) : next;
}
// Nothing while nobody is signed in, and no call when the command fails for now. What is refused for good
// counts as confirmed, because it is done with.
void Tell(Command::Action action, const std::string& id,
          std::function<void(const std::string& id)> onConfirmed);
// The service's count, and what the player has chosen since: it may not have heard of that yet.
int CountWithOwn(int count, const std::string& id, const Ids& chosen, const Ids& confirmed);
// What the service has confirmed goes into the profile's second list. Only a change is logged and saved.
void NoteAdded(Ids& confirmed, const std::string& id, const std::string& logLine);
void NoteRemoved(Ids& confirmed, const std::string& id, const std::string& logLine);

// One to two times `interval` from now, in unscaled time, so that players don't all call at once.
float SpreadTimeAfter(int interval);

}  // namespace BackEndSync
