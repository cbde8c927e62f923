/*
 * Turns the JSON text of the stream service's replies into plain structs. The two list readers
 * share ReadEntries, which gets the function for a single entry as a parameter.
 */
#include "streaming/KeloTwitchReplies.h"

#include "online/client/ReplyReaders.h"

using engine::Json;

namespace {

// The limit is longer than any viewer's name and any hash.
std::string ShortLine(const Json& text) {
    constexpr int MaxCharacters = 40;
    return ResponseData::ShortLine(text.AsText(), MaxCharacters);
}

Owner ReadOwner(const Json& json) {
    return {json["id"].AsText(), ShortLine(json["username"])};
}

ConsumeReply ReadConsumeReply(const Json& json) {
    // The id and the address stay uncut, because the id is compared with earlier ones and the
    // address is downloaded from.
    return {json["id"].AsText(), ReadOwner(json["owner"]), json["payload"].AsText(),
            ShortLine(json["level_hash"]), ResponseData::ParseIntSafe(json, "twitch_bits_used")};
}

// Entries that aren't objects are skipped without failing the list: [{"id":"7"}, 5] gives one
// entry. An empty array gives an empty vector, not nullopt.
template <class Entry>
std::optional<std::vector<Entry>> ReadEntries(std::string_view text, Entry (*read)(const Json&)) {
    const std::optional<Json> array = ResponseData::ParseReplyWithinLimits(text);
    if (!array || !array->IsArray()) return std::nullopt;
    std::vector<Entry> entries;
    for (const Json& entry : array->Items())
        if (entry.IsObject()) entries.push_back(read(entry));
    return entries;
}

}  // namespace

StartStreamResponse ReadStartStreamResponse(std::string_view text) {
    const std::optional<Json> json = ResponseData::ParseReplyWithinLimits(text);
    return {json && (*json)["can_use_bits"].AsBool()};
}

std::optional<std::vector<ConsumeReply>> ReadConsumeReplyArray(std::string_view text) {
    return ReadEntries(text, ReadConsumeReply);
}

std::optional<std::vector<BanListEntry>> ReadBanListEntryArray(std::string_view text) {
    return ReadEntries(text, ReadOwner);
}
