#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The parts of the stream service's replies that the game reads. If a key is missing or has another type, its
// field stays empty.

// A viewer of the stream.
struct Owner {
    std::string id;
    std::string username;  // cut to one short line
};
using BanListEntry = Owner;

struct StartStreamResponse {
    bool can_use_bits = false;
};

// A bridge that a viewer has sent in.
struct ConsumeReply {
    std::string id;
    Owner owner;
    std::string payload;     // address of the zipped bridge record
    std::string level_hash;  // cut to one short line
    int twitch_bits_used = 0;
};

StartStreamResponse ReadStartStreamResponse(std::string_view text);
// Return nullopt if the text isn't a JSON array.
std::optional<std::vector<ConsumeReply>> ReadConsumeReplyArray(std::string_view text);
std::optional<std::vector<BanListEntry>> ReadBanListEntryArray(std::string_view text);
