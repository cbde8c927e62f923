/*
 * Turns the list of classic campaigns into workshop records, so that they appear beside downloaded
 * ones. AddLevels() must run before AddCampaigns(), which collects its levels from the stored
 * items by id. Translate() can run later and as often as needed: it rewrites the titles and
 * descriptions of the existing records from their localization keys.
 */
#include "online/campaigns/ClassicCampaigns.h"

#include "bridge/MaterialAvailability.h"
#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "foundation/CommaList.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "progress/Campaign.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"

namespace {

// "tnid" stands for the makers of the game, who have no account with the service.
const ResponseData::User ClassicAuthor{"tnid", ClassicCampaigns::AUTHOR};

// The workshop's windows expect the materials under these English names and translate them.
std::string ListResources(const BudgetProxy& budget) {
    using enum BridgeMaterialType;
    // The order here is the order in the resulting list: a budget with steel and wood gives Wood
    // first, then Steel.
    constexpr std::pair<const char*, BridgeMaterialType> Materials[] = {
        {"Wood", WOOD}, {"Steel", STEEL}, {"Hydraulics", HYDRAULICS},
        {"Rope", ROPE}, {"Cable", CABLE}, {"Spring", SPRING}};
    std::vector<std::string> available;
    for (const auto& [name, material] : Materials)
        if (IsMaterialAvailable(material, budget)) available.emplace_back(name);
    return available.empty() ? "None" : CommaList(available);
}

void SetTexts(ResponseData::Item& item, const ClassicCampaigns::Level& level) {
    item.title = Localize::Get(level.m_Title);
    item.description = Localize::Get(level.m_Description);
}

void SetTexts(ResponseData::Campaign& definition, const ClassicCampaigns::Campaign& campaign) {
    // Built anew from the key each time, so repeated translation doesn't pile up prefixes.
    definition.title = ClassicCampaigns::TITLE_PREFIX + Localize::Get(campaign.m_Title);
    definition.description = Localize::Get(campaign.m_Description);
    // Pairs levels with items by id and not by index, because items lacks the levels that couldn't
    // be loaded, and the positions after a gap would no longer match.
    for (const ClassicCampaigns::Level& level : campaign.m_Levels)
        for (const auto& item : definition.items)
            if (item->id == level.m_Id) SetTexts(*item, level);
}

// Builds the record that a downloaded level would have, from a layout and a thumbnail shipped with
// the game. `Campaign` here is the class from progress/Campaign.h; inside the members of
// ClassicCampaigns the same name means the nested record.
void AddClassicLevel(const ClassicCampaigns::Level& level) {
    const SandboxLayout::Layout layout =
        SandboxLayout::Load(Campaign::GetLevelsPath(), level.m_Filename + ".layout");
    // Skips this level alone; the caller goes on with the others.
    if (!layout) return engine::LogError("There is no classic level " + level.m_Filename);

    const auto item = std::make_shared<ResponseData::Item>();
    item->id = item->leaderboardId = level.m_Id;
    item->ownedBy = ClassicAuthor;
    // Set once: Translate() leaves the metadata alone and renews just the title and description.
    item->metadata.items = {{"budget", Utils::FormatCash(layout->m_Budget.m_CashBudget)},
                            {"resources", ListResources(layout->m_Budget)}};
    SetTexts(*item, level);

    PersistentWorkshopItem record;
    record.definition = item;
    record.payloadData = Utils::ZipPayload(layout->SerializeBinary());
    // A missing thumbnail leaves the preview empty, and the level is still added.
    record.previewData = engine::ReadFile(engine::ContentPath("LevelThumbnails/" + level.m_Filename + ".png"))
                             .value_or(engine::Bytes());
    PersistentWorkshopItems::m_Items.AddShipped(std::move(record));
}

}  // namespace

// If the asset can't be loaded, callers get an empty list, and their loops do nothing.
const ClassicCampaigns& ClassicCampaigns::Instance() {
    static const ClassicCampaigns none;
    const auto list = engine::LoadAsset<ClassicCampaigns>("ClassicCampaigns/campaigns");
    return list ? *list : none;  // LoadAsset keeps the list, so the reference stays valid
}

bool ClassicCampaigns::IsAuthor(const ResponseData::User& author) {
    // Compares the id alone, so the displayed name plays no part.
    return author.id == ClassicAuthor.id;
}

void ClassicCampaigns::AddLevels() const {
    for (const Campaign& campaign : m_Campaigns)
        for (const Level& level : campaign.m_Levels) AddClassicLevel(level);
}

void ClassicCampaigns::AddCampaigns() const {
    for (const Campaign& campaign : m_Campaigns) {
        PersistentWorkshopCampaign record;
        record.definition = std::make_shared<ResponseData::Campaign>();
        record.definition->id = campaign.m_Id;
        record.definition->ownedBy = ClassicAuthor;
        // A level that AddClassicLevel() had to skip has no item and is left out, so the campaign
        // gets shorter instead of holding a null entry.
        for (const Level& level : campaign.m_Levels)
            if (auto item = PersistentWorkshopItems::GetItem(level.m_Id))
                record.definition->items.push_back(item);
        // Comes after the loop because it walks definition->items to set the texts of the levels
        // too.
        SetTexts(*record.definition, campaign);
        PersistentWorkshopCampaigns::m_Campaigns.AddShipped(std::move(record));
    }
}

void ClassicCampaigns::Translate() const {
    for (const Campaign& campaign : m_Campaigns) {
        if (const auto* record = PersistentWorkshopCampaigns::Get(campaign.m_Id))
            SetTexts(*record->definition, campaign);
        // Goes through the stored items as well, so that levels are translated even if their
        // campaign has no record.
        for (const Level& level : campaign.m_Levels)
            if (const auto item = PersistentWorkshopItems::GetItem(level.m_Id)) SetTexts(*item, level);
    }
}

FIELDS_OF(ClassicCampaigns::Level, m_Id, m_Filename, m_Title, m_Description)
FIELDS_OF(ClassicCampaigns::Campaign, m_Id, m_Title, m_Description, m_Levels)
FIELDS_OF(ClassicCampaigns, m_Campaigns)
