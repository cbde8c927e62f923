/*
 * Builds the message that the player sees after a failed file operation. The functions for save,
 * open and delete differ only in the text key that they pass to a shared helper, which puts the
 * explanation from DescribeReason on a new line below the sentence with the name.
 */
#include "foundation/FileErrors.h"

#include "engine/core/Files.h"
#include "engine/text/TextMarkup.h"
#include "foundation/Localize.h"

namespace FileErrors {
namespace {

// The name is escaped because it may contain characters that the text display would read as
// markup.
std::string DescribeFailure(const char* key, const std::string& name, engine::FileResult result) {
    return Localize::Get(key, engine::EscapeMarkup(name)) + "\n" + DescribeReason(result);
}

}  // namespace

std::string DescribeFailedSave(const std::string& name, engine::FileResult result) {
    return DescribeFailure("WARN_SAVE_FAILED", name, result);
}

std::string DescribeFailedOpen(const std::string& name, engine::FileResult result) {
    return DescribeFailure("WARN_OPEN_FAILED", name, result);
}

std::string DescribeFailedDelete(const std::string& name, engine::FileResult result) {
    return DescribeFailure("WARN_DELETE_FAILED", name, result);
}

std::string DescribeReason(engine::FileResult result) {
    switch (result.error) {
        case ENOSPC:
        case EDQUOT:
        case EFBIG:
            return Localize::Get("WHY_STORAGE_FULL");
        case E2BIG:
            return Localize::Get("WHY_TOO_MANY_OBJECTS");
        // Damaged holds EILSEQ, which must stay different from the other cases here.
        case Damaged.error:
            return Localize::Get("WHY_DAMAGED");
        case ENOENT:
            return Localize::Get("WHY_DELETED");
        case EINVAL:
        case ENAMETOOLONG:
            return Localize::Get("WHY_NO_NAME");
        default:
            return Localize::Get("WHY_NO_ACCESS") + "\n" + engine::EscapeMarkup(engine::PersistentPath(""));
    }
}

}  // namespace FileErrors
