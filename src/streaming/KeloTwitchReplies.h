#pragma once

#include <string>
#include <string_view>
#include <vector>

// What the stream service answers, as far as the game reads it. A missing key leaves its field empty; a text
// that is no JSON of the expected kind throws std::runtime_error.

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
    std::string payload;  // the address of the packed bridge record
    std::string level_hash;
    int twitch_bits_used = 0;
};

StartStreamResponse ReadStartStreamResponse(std::string_view text);
std::vector<ConsumeReply> ReadConsumeReplyArray(std::string_view text);
std::vector<BanListEntry> ReadBanListEntryArray(std::string_view text);
