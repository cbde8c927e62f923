#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the stream service answers, as far as the game reads it. A key that is missing or of another type
// leaves its field empty.

struct Owner {
    std::string id;
    std::string username;  // one short line, whatever was sent
};
using BanListEntry = Owner;

struct StartStreamResponse {
    bool can_use_bits = false;
};

// A bridge that a viewer has sent in.
struct ConsumeReply {
    std::string id;
    Owner owner;
    std::string payload;     // the address of the packed bridge record
    std::string level_hash;  // one short line, too
    int twitch_bits_used = 0;
};

StartStreamResponse ReadStartStreamResponse(std::string_view text);
// None for a text that is no JSON array.
std::optional<std::vector<ConsumeReply>> ReadConsumeReplyArray(std::string_view text);
std::optional<std::vector<BanListEntry>> ReadBanListEntryArray(std::string_view text);
