// The part of BridgeSaveSlots that makes and reads the names and paths of slots.

#include <charconv>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "foundation/GameManager.h"
#include "foundation/GamePersistentPath.h"
#include "foundation/Localize.h"
#include "foundation/LocalizeTime.h"
#include "foundation/utils/Utils.h"
#include "level/Sandbox.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "saves/SaveRetryQueue.h"
#include "saves/slots/BridgeSaveSlots.h"

namespace {

// The name is the part of a file name after the '~'; the key finds the text that the player sees.
struct ReservedSlotNames {
    const char* name;
    const char* textKey;
};

// Indexed by ReservedSlot.
constexpr ReservedSlotNames ReservedSlots[] = {
    {BridgeSaveSlots::AUTOSAVE_SLOT_NAME, "UI_AUTO_SAVE"},
    {BridgeSaveSlots::BUDGET_SLOT_NAME, "UI_LOWEST_BUDGET"},
    {BridgeSaveSlots::BUDGET_PERFECTION_SLOT_NAME, "UI_LOWEST_BUDGET_NO_BREAKS"},
};

// Returns null for a value outside the table. A negative value becomes a huge index in the cast,
// so one comparison covers both ends.
const ReservedSlotNames* NamesOf(ReservedSlot slot) {
    const auto index = static_cast<size_t>(slot);
    return index < std::size(ReservedSlots) ? &ReservedSlots[index] : nullptr;
}

// File names have the form "level~slot.slot". Only the part after the last '~' counts, because the level's
// name may contain anything.
const ReservedSlotNames* ReservedSlotOfFile(const std::string& filename) {
    // Without a '~', rfind returns npos, and npos + 1 is 0, so the whole name is compared. The
    // extension is added on both sides, so names with and without it match.
    const std::string slotName = BridgeSaveSlots::AddFileExtension(filename.substr(filename.rfind('~') + 1));
    for (const ReservedSlotNames& slot : ReservedSlots)
        if (slotName == BridgeSaveSlots::AddFileExtension(slot.name)) return &slot;
    return nullptr;
}

// Removes blanks inside the text as well: "My Level 2" becomes "MyLevel2".
std::string WithoutBlanks(std::string text) {
    std::erase(text, ' ');
    return text;
}

}  // namespace

std::string BridgeSaveSlots::GetSavePath() {
    return engine::JoinPath(GamePersistentPath::GetPersistentDataDirectory(), SAVE_DIRECTORY);
}

// The result is the level's part of slot file names as well as the name of its folder. It may
// still hold characters that a folder can't have; GetSlotFolder deals with those. In workshop mode
// without a last played item, the sandbox layout's name is used.
std::string BridgeSaveSlots::GetDirectoryForSaveSlot() {
    const GameMode mode = GameManager::GetGameMode();
    if (mode == GameMode::CAMPAIGN) return GetDirectoryForLayout(Campaign::GetCurrentLayoutFilename());
    if (mode == GameMode::WORKSHOP && Workshop::m_LastPlayedWorkshopItem)
        return WithoutBlanks(Utils::GenerateCaseInsenstiveString(Workshop::m_LastPlayedWorkshopItem->id));
    return WithoutBlanks(Sandbox::GetCurrentLayoutName());
}

// Cuts at the last dot only, so "Level 1.b.layout" becomes "Level1.b". A name without a dot is
// kept whole.
std::string BridgeSaveSlots::GetDirectoryForLayout(const std::string& layoutFilename) {
    return WithoutBlanks(layoutFilename.substr(0, layoutFilename.rfind('.')));
}

// Slots of a sandbox level that has no name lie directly in the folder of all slots.
std::string BridgeSaveSlots::GetSlotFolder(const std::string& directory) {
    if (directory.empty()) return GetSavePath();
    // If no file name can be made from the directory, the folder is empty. GetSlotPathAndFilename
    // passes that on as an empty path, which Write rejects.
    const auto name = Utils::SafeFileName(directory);
    return name ? engine::JoinPath(GetSavePath(), *name) : "";
}

std::vector<std::string> BridgeSaveSlots::GetSlotFileInfos(const std::string& directory) {
    return SaveRetryQueue::ListFiles(GetSlotFolder(directory), SAVE_EXTENSION);
}

std::string BridgeSaveSlots::GetSlotPathAndFilename(const std::string& directory,
                                                    const std::string& filename) {
    const std::string folder = GetSlotFolder(directory);
    return folder.empty() ? "" : Utils::SavePathForName(folder, filename);
}

// Names that already have the extension are left alone, so this can be applied more than once.
std::string BridgeSaveSlots::AddFileExtension(const std::string& name) {
    return name.ends_with(SAVE_EXTENSION) ? name : name + SAVE_EXTENSION;
}

// For example, "Bridge1" and "Mine" give "Bridge1~Mine.slot".
std::string BridgeSaveSlots::GenerateNewSlotFilename(const std::string& directory, const std::string& name) {
    return AddFileExtension(directory + "~" + name);
}

std::string BridgeSaveSlots::GetReservedSlotName(ReservedSlot slot) {
    if (const ReservedSlotNames* names = NamesOf(slot)) return names->name;
    engine::LogWarning("Unexpected ReservedSlot type " + std::to_string(static_cast<int>(slot)));
    return "";
}

// Accepts a directory with blanks. The result is also the key under which GetBudgetForReservedSlot
// looks in the list.
std::string BridgeSaveSlots::GetReservedSlotFilename(const std::string& directory, ReservedSlot slot) {
    if (const ReservedSlotNames* names = NamesOf(slot))
        return GenerateNewSlotFilename(WithoutBlanks(directory), names->name);
    engine::LogWarning("Unhandled ReservedSlot in GetReservedSlotFilename: " +
                       std::to_string(static_cast<int>(slot)));
    return "";
}

bool BridgeSaveSlots::IsReservedFilename(const std::string& filename) {
    return ReservedSlotOfFile(filename) != nullptr;
}

// Returns an empty text for slots of the player, so check IsReservedFilename before replacing a
// name with it.
std::string BridgeSaveSlots::GetLocalizedSlotNameFromFilename(const std::string& filename) {
    const ReservedSlotNames* names = ReservedSlotOfFile(filename);
    return names ? Localize::Get(names->textKey) : "";
}

bool BridgeSaveSlots::LevelNameIsChallenge(const std::string& name) {
    return name.find("_Challenge") != std::string::npos;
}

std::string BridgeSaveSlots::GetDefaultNewSlotName(int64_t localTicks) {
    return Localize::GetDate("DATE_SAVED", localTicks);
}

// Gives for example "$1200 My bridge". The budget contains no blank, so the two parsers can split
// at the first one even if the display name has several.
std::string BridgeSaveSlots::EncodeDescriptionForCloudSaves(int32_t budget, const std::string& displayName) {
    return "$" + std::to_string(budget) + " " + displayName;
}

int32_t BridgeSaveSlots::ParseBudgetFromCloudDescription(const std::string& description) {
    const std::string word = description.substr(0, description.find(' '));
    // Also keeps the data() + 1 below from pointing past the end.
    if (word.empty()) return UNKNOWN_BUDGET;
    int32_t budget = 0;
    const char* end = word.data() + word.size();
    const auto [stop, error] = std::from_chars(word.data() + 1, end, budget);  // after the '$'
    // The number must fill the whole word: "$1200" gives 1200, while "$", "$12x" and numbers too
    // large for 32 bits give UNKNOWN_BUDGET. The first character is skipped whatever it is.
    return error == std::errc() && stop == end ? budget : UNKNOWN_BUDGET;
}

std::string BridgeSaveSlots::ParseDisplayNameFromCloudDescription(const std::string& description) {
    const size_t blank = description.find(' ');
    if (blank == std::string::npos) return "";
    const std::string name = description.substr(blank + 1);
    // Cuts blanks at the end. If the name is nothing but blanks, find_last_not_of returns npos,
    // and npos + 1 is 0, which leaves an empty name.
    return name.substr(0, name.find_last_not_of(' ') + 1);
}
