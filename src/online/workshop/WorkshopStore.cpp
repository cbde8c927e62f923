/*
 * Keeps downloads as files in a folder and times the reports to the service. ReadEach and Write
 * turn exceptions into log warnings, so one bad file or id doesn't interrupt the caller. Write and
 * Delete get their path from PathOf and leave the disk work to SaveRetryQueue.
 */
#include "online/workshop/WorkshopStore.h"

#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "foundation/utils/Utils.h"
#include "saves/SaveRetryQueue.h"

namespace {

bool IsPlainIdCharacter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
           c == '_' || c == '.';
}

}  // namespace

// Ids come from the web service, so they aren't trusted as file names.
std::string WorkshopFolder::PathOf(const std::string& id) const {
    // The allowed characters exclude slashes, and the second test rejects the empty id and names
    // made of dots alone, such as "..", while "level.1" passes.
    const bool isPlain =
        std::ranges::all_of(id, IsPlainIdCharacter) && id.find_first_not_of('.') != std::string::npos;
    if (!isPlain || m_WorkshopCachePath.empty()) return {};
    return Utils::SafeJoinPath(m_WorkshopCachePath, Utils::GenerateCaseInsenstiveString(id));
}

void WorkshopFolder::ReadEach(const std::function<void(const engine::Bytes&)>& read) const {
    const auto warn = [this](const std::string& reason) {
        engine::LogWarning(std::string("Caught Exception in PersistentWorkshop") + m_Kind +
                           ".LoadAll: " + reason);
    };
    if (m_WorkshopCachePath.empty()) return;
    if (!engine::CreateFolder(m_WorkshopCachePath)) return warn("can't make " + m_WorkshopCachePath);
    for (const std::string& name : engine::ListFiles(m_WorkshopCachePath)) {
        // The try block is inside the loop, so a damaged file costs only itself and the next one
        // is still read.
        try {
            const auto bytes = engine::ReadFile(engine::JoinPath(m_WorkshopCachePath, name));
            if (!bytes) throw std::runtime_error("the file can't be read");
            read(*bytes);
        } catch (const std::exception& error) {
            warn(name + ": " + error.what());
        }
    }
}

engine::AsyncSave WorkshopFolder::Write(const std::string& id,
                                        const std::function<engine::Bytes()>& serialize) const {
    // Copies m_Kind instead of capturing this, since the callback may run after the folder object
    // is gone.
    const auto warn = [kind = m_Kind](const std::string& reason) {
        engine::LogWarning(std::string("Caught exception trying to write Workshop ") + kind + ": " + reason);
    };
    try {
        if (m_WorkshopCachePath.empty()) throw std::runtime_error("there is no folder for downloads");
        const std::string path = PathOf(id);
        if (path.empty()) throw std::runtime_error("its id is no name for a file");
        // serialize runs before Write returns, so it may hold references to the caller's locals.
        return SaveRetryQueue::Write(path, serialize()).Then([warn](engine::FileResult result) {
            if (!result) warn(result.ErrorMessage());
        });
    } catch (const std::exception& error) {
        warn(error.what());
        return engine::AsyncSave();
    }
}

engine::AsyncSave WorkshopFolder::Delete(const std::string& id) const {
    return SaveRetryQueue::Delete(PathOf(id));
}

void WorkshopSubscriptionTimer::Restart() {
    m_NextSubscriberUpdate = engine::Time::UnscaledNow() + m_Interval;
}

// The new deadline counts from now, not from the old one: with an interval of 10 and a deadline of
// 20, a call at 35 returns true and sets 45.
bool WorkshopSubscriptionTimer::RestartIfDue() {
    if (engine::Time::UnscaledNow() <= m_NextSubscriberUpdate) return false;
    Restart();
    return true;
}
