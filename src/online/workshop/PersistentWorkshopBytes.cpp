// The file format of downloaded levels and campaigns: a version, the service's record, and what the game adds
// on this device.

#include <stdexcept>

#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "records/RecordArchive.h"

namespace {

// Written at the start of both kinds of file. A file with another number is rejected as a whole,
// so there is no conversion between formats.
constexpr int32_t DownloadFileVersion = 1;

// The stored count may be wrong. So the list grows one by one while there are bytes, instead of being
// allocated at once.
template <class Value, class Each>
void ArchiveEach(RecordArchive& archive, std::vector<Value>& list, Each each) {
    // When writing, this is the real size. When reading, the archive replaces it with the stored
    // count and elements are appended, so the list must start out empty. A count of 0 or less
    // reads no elements.
    int32_t count = static_cast<int32_t>(list.size());
    archive(count);
    for (int32_t i = 0; i < count; i++)
        each(archive.IsReading() ? list.emplace_back() : list[static_cast<size_t>(i)]);
}

void ArchiveDefinition(RecordArchive& archive, std::shared_ptr<ResponseData::Item>& definition) {
    // The file holds the fields and not the pointer, so reading needs a new record to fill. When
    // writing, the definition must not be null, as it is dereferenced below.
    if (archive.IsReading()) definition = std::make_shared<ResponseData::Item>();
    ResponseData::Item& item = *definition;
    // The same call reads and writes, so the order of these arguments is the file format. Moving,
    // adding or removing one makes existing files unreadable unless the version tells the formats
    // apart.
    archive(item.id, item.leaderboardId, item.isPending, item.ownedBy.id, item.ownedBy.displayName,
            item.lastUpdate, item.scoreCount, item.subcribers, item.endorsments, item.week, item.visibility,
            item.title, item.description, item.payload, item.autoplay, item.preview.type,
            item.preview.payload, item.tags.tags);
    ArchiveEach(archive, item.metadata.items, [&](auto& pair) { archive(pair.first, pair.second); });
}

void ArchiveDefinition(RecordArchive& archive, std::shared_ptr<ResponseData::Campaign>& definition) {
    if (archive.IsReading()) definition = std::make_shared<ResponseData::Campaign>();
    ResponseData::Campaign& campaign = *definition;
    archive(campaign.id, campaign.ownedBy.id, campaign.ownedBy.displayName, campaign.lastUpdate,
            campaign.subcribers, campaign.endorsments, campaign.visibility, campaign.title,
            campaign.description, campaign.winMessage);
    // Each level's record is embedded through the overload for items. A change to the item's
    // fields therefore changes the format of campaign files as well.
    ArchiveEach(archive, campaign.items, [&](auto& item) { ArchiveDefinition(archive, item); });
}

// The common start of both file formats. The type of the definition selects the matching
// ArchiveDefinition, and the same method serves for reading and writing.
template <class Definition>
struct DownloadFileHeader {
    std::shared_ptr<Definition> definition;

    void SerializeBinary(RecordArchive& archive) {
        int32_t version = DownloadFileVersion;
        archive(version);
        // Writing puts the current number in, so this can fail only when reading. It is checked
        // before the definition, so that fields in another layout aren't interpreted as this one.
        if (version != DownloadFileVersion) throw std::runtime_error("the file is of an unknown version");
        ArchiveDefinition(archive, definition);
    }
};

void WriteTicks(engine::Bytes& bytes, int64_t ticks) {
    // The ticks are signed but stored as an unsigned number of 64 bits. The casts here and in
    // ReadTicks undo each other, also for negative values.
    ByteSerializer::SerializeUlong(bytes, static_cast<uint64_t>(ticks));
}

int64_t ReadTicks(const engine::Bytes& bytes, size_t& offset) {
    return static_cast<int64_t>(ByteSerializer::DeserializeUlong(bytes, offset));
}

}  // namespace

// The order must match DeserializeBinary below, because the fields after the header are stored one
// after the other without names. The payload comes before the preview.
engine::Bytes PersistentWorkshopItem::SerializeBinary() const {
    engine::Bytes bytes = RecordArchive::Write(DownloadFileHeader<ResponseData::Item>{definition});
    ByteSerializer::SerializeByteArray(bytes, payloadData);
    ByteSerializer::SerializeByteArray(bytes, previewData);
    WriteTicks(bytes, m_LastPlayed);
    ByteSerializer::SerializeBool(bytes, m_Subscribed);
    return bytes;
}

PersistentWorkshopItem PersistentWorkshopItem::DeserializeBinary(const engine::Bytes& bytes) {
    // Each read moves the offset on to the next field, so these statements can't be reordered.
    size_t offset = 0;
    PersistentWorkshopItem item;
    item.definition = RecordArchive::Read<DownloadFileHeader<ResponseData::Item>>(bytes, offset).definition;
    item.payloadData = ByteSerializer::DeserializeByteArray(bytes, offset);
    item.previewData = ByteSerializer::DeserializeByteArray(bytes, offset);
    item.m_LastPlayed = ReadTicks(bytes, offset);
    item.m_Subscribed = ByteSerializer::DeserializeBool(bytes, offset);
    return item;
}

// These fields have no counterpart to the payload and preview of a level. Two tick values follow
// each other here, and swapping them on one side only would go unnoticed, since both have the same
// size.
engine::Bytes PersistentWorkshopCampaign::SerializeBinary() const {
    engine::Bytes bytes = RecordArchive::Write(DownloadFileHeader<ResponseData::Campaign>{definition});
    ByteSerializer::SerializeBool(bytes, m_WinMessageHasBeenShown);
    WriteTicks(bytes, m_LastPlayed);
    WriteTicks(bytes, m_LastSaved);
    ByteSerializer::SerializeBool(bytes, m_Subscribed);
    return bytes;
}

PersistentWorkshopCampaign PersistentWorkshopCampaign::DeserializeBinary(const engine::Bytes& bytes) {
    size_t offset = 0;
    PersistentWorkshopCampaign campaign;
    campaign.definition =
        RecordArchive::Read<DownloadFileHeader<ResponseData::Campaign>>(bytes, offset).definition;
    campaign.m_WinMessageHasBeenShown = ByteSerializer::DeserializeBool(bytes, offset);
    campaign.m_LastPlayed = ReadTicks(bytes, offset);
    campaign.m_LastSaved = ReadTicks(bytes, offset);
    campaign.m_Subscribed = ByteSerializer::DeserializeBool(bytes, offset);
    return campaign;
}
