/*
 * Turns the error code of a failed file operation into localized text. NotSaved, NotOpened and
 * NotDeleted each choose a headline and leave the rest to WhatAndWhy, which adds the line from
 * Reason.
 */
#include "foundation/FileTrouble.h"

#include "engine/core/Files.h"
#include "engine/text/TextMarkup.h"
#include "foundation/Localize.h"

namespace FileTrouble {
namespace {

// Only the name is escaped here; Reason returns text that is already complete, with its path
// escaped.
std::string WhatAndWhy(const char* key, const std::string& name, engine::FileResult result) {
    return Localize::Get(key, engine::EscapeMarkup(name)) + "\n" + Reason(result);
}

}  // namespace

std::string NotSaved(const std::string& name, engine::FileResult result) {
    return WhatAndWhy("WARN_SAVE_FAILED", name, result);
}

std::string NotOpened(const std::string& name, engine::FileResult result) {
    return WhatAndWhy("WARN_OPEN_FAILED", name, result);
}

std::string NotDeleted(const std::string& name, engine::FileResult result) {
    return WhatAndWhy("WARN_DELETE_FAILED", name, result);
}

std::string Reason(engine::FileResult result) {
    switch (result.error) {
        case ENOSPC:
        case EDQUOT:
        case EFBIG:
            return Localize::Get("WHY_STORAGE_FULL");
        case Damaged.error:
            return Localize::Get("WHY_DAMAGED");
        case ENOENT:
            return Localize::Get("WHY_DELETED");
        case EINVAL:
        case ENAMETOOLONG:
            return Localize::Get("WHY_NO_NAME");
        // Codes without a case of their own get the general access message, followed by the data
        // folder's path on a separate line.
        default:
            return Localize::Get("WHY_NO_ACCESS") + "\n" + engine::EscapeMarkup(engine::PersistentPath(""));
    }
}

}  // namespace FileTrouble
