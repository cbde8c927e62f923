/*
 * Damages JSON trees, blocks of bytes and texts at random. For JSON, Mutate runs rounds of
 * MutateOnce, which walks down to one value and rebuilds the containers on its way, and
 * MutateValue picks the damage by the kind of that value. Bytes get a few edits in place, and
 * texts take the same way as bytes. The choices draw from the one public random member, so an
 * added or moved draw changes what a seed yields. m_SeenText carries a text from one round or call
 * to a later one.
 */
#include "tests/trials/Fuzzer.h"

#include <cmath>
#include <iterator>
#include <limits>

using engine::Bytes;
using engine::Json;

namespace {

// An array has only items and an object only members, so one of the two is zero. MutateOnce takes
// 0 as the sign that there is nothing to go down into.
size_t SizeOf(const Json& tree) {
    return tree.Items().size() + tree.Members().size();
}

Json EmptyLike(const Json& tree) {
    return tree.IsArray() ? Json::NewArray() : Json::NewObject();
}

void AddFrom(Json& to, const Json& from, size_t index) {
    if (from.IsArray())
        to.Add(from.Items()[index]);
    else
        to.Add(from.Members()[index].first, from.Members()[index].second);
}

}  // namespace

Json Fuzzer::Mutate(const Json& tree, Types types) {
    Json mutated = tree;
    // Three times in four there are 1 to 3 rounds, otherwise 1 to 30. Each works on the result of
    // the one before.
    for (size_t count = 1 + random.Below(random.Below(4) ? 3 : 30); count > 0; count--)
        mutated = MutateOnce(mutated, types);
    return mutated;
}

// Damages one value. Each step from the root to that value is random, so that a list with a thousand records
// is hit no more often than the settings.
Json Fuzzer::MutateOnce(const Json& tree, Types types) {
    const size_t size = SizeOf(tree);
    // One time in ten the walk stops early, and a whole list or object is damaged instead of
    // something inside it.
    if (size == 0 || random.Below(10) == 0) return MutateValue(tree, types);
    // With four settings beside a list of 1000 records, each of the five members has a chance of 1
    // in 5, and a single record one of 1 in 5000.
    const size_t chosen = random.Below(size);
    Json mutated = EmptyLike(tree);
    for (size_t i = 0; i < size; i++) {
        if (i != chosen)
            AddFrom(mutated, tree, i);
        else if (tree.IsArray())
            mutated.Add(MutateOnce(tree.Items()[i], types));
        else
            mutated.Add(tree.Members()[i].first, MutateOnce(tree.Members()[i].second, types));
    }
    return mutated;
}

// A wrong value in place of this one.
Json Fuzzer::MutateValue(const Json& value, Types types) {
    if (types == Types::Any && random.Below(4) == 0) {
        // The whole table is built before the draw, so RandomText uses up random numbers even if
        // another entry is taken.
        const Json others[] = {Json(),        Json(true),        Json(-1),         Json(1e300),
                               Json("other"), Json::NewObject(), Json::NewArray(), Json(RandomText())};
        return others[random.Below(std::size(others))];
    }
    switch (value.GetKind()) {
        case Json::Kind::Null:
            // Null has no other value of its own kind, so it changes only under Types::Any.
            return value;
        case Json::Kind::Bool:
            return Json(!value.AsBool());
        case Json::Kind::Number:
            return MutateNumber(value);
        case Json::Kind::Text:
            // Kept before RandomText is called, so this text can come back at once, or turn up in
            // a later field or record.
            if (random.Below(3) == 0) m_SeenText = value.AsText();
            return Json(RandomText());
        default:
            return MutateList(value);
    }
}

Json Fuzzer::MutateList(const Json& list) {
    const size_t size = SizeOf(list);
    if (size == 0) return list;
    const size_t chosen = random.Below(size);
    // An entry gets lost or doubled, as by accident, or is repeated up to 400 times, as in an attack.
    constexpr size_t Copies[] = {0, 2, 2, 2, 40, 400};
    // Of six draws, one loses the entry, three double it, one makes 40 of it and one 400.
    size_t copies = Copies[random.Below(std::size(Copies))];
    if (list.IsObject()) copies = copies > 0 ? 2 : 0;
    // One time in eight the other entries are dropped. From a, b, c with b chosen and 2 copies
    // comes a, b, b, c, or b, b if it is alone. With 0 copies and alone, the list ends up empty.
    const bool isAlone = random.Below(8) == 0;
    Json other = EmptyLike(list);
    for (size_t i = 0; i < size; i++) {
        for (size_t copy = i == chosen ? copies : isAlone ? 0 : 1; copy > 0; copy--) AddFrom(other, list, i);
    }
    return other;
}

Json Fuzzer::MutateNumber(const Json& number) {
    constexpr double Limit = std::numeric_limits<int32_t>::max();
    if (number.IsInteger() && random.Below(2) == 0) {
        constexpr int Others[] = {0, -1, 1, 2, 3, 100, 65536, 1000000, INT32_MAX, INT32_MIN};
        return Json(Others[random.Below(std::size(Others))]);
    }
    // Half of the integers get here too, so a whole number can become a fraction: 7 may turn into
    // 7.01, -7, 70 or 7000.
    const float value = number.AsFloat();
    const float others[] = {
        0.0f,          -0.0f,         -value,          value * 2.0f,
        value + 0.01f, value * 10.0f, value * 1000.0f, 1e-30f,
        1e9f,          -1e9f,         3e38f,           std::numeric_limits<float>::infinity(),
        std::nanf(""), Limit * 2.0f,  100.0f,          -100.0f};
    return Json(others[random.Below(std::size(others))]);
}

std::string Fuzzer::RandomText() {
    // The seen text stands here twice, which gives it two chances in ten. The text with a zero
    // byte needs its length of 7, or it would end at that byte.
    const std::string others[] = {"",
                                  m_SeenText,
                                  m_SeenText,
                                  std::string(60000, 'x'),
                                  "../../../outside",
                                  std::string("nul\0nul", 7),
                                  "\xff\xfe\xc0\x80",
                                  "<size=900%><#f00>\n</b>{0}{9}%s%n",
                                  "\xed\xa0\x80\xf4\x90\x80\x80",  // UTF-8 of characters that don't exist
                                  "-1e999"};
    return others[random.Below(std::size(others))];
}

Bytes Fuzzer::Mutate(Bytes bytes) {
    if (bytes.empty() || random.Below(4) > 0) return bytes;
    const auto at = [&](size_t position) { return bytes.begin() + static_cast<std::ptrdiff_t>(position); };
    // The size is checked before each edit, since the last one may have removed bytes.
    for (size_t count = 1 + random.Below(4); count > 0 && bytes.size() > 8; count--) {
        // Leaves room for a word of four bytes: of 9 bytes the position is 0 to 4, so the word
        // ends at index 7 at the latest. The end lies at least one further than the position, so
        // the range is never empty.
        const size_t position = random.Below(bytes.size() - 4);
        const size_t end = std::min(bytes.size(), position + 1 + random.Below(200));
        switch (random.Below(6)) {
            case 0:
                bytes[position] ^= static_cast<uint8_t>(1u << random.Below(8));
                break;
            case 1: {
                // The last one is NaN, read as a float.
                constexpr uint32_t Words[] = {0,          1,          255,        65535,
                                              0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, 0x7FC00000};
                const uint32_t word = Words[random.Below(std::size(Words))];
                // Lowest byte first: 65535 becomes FF FF 00 00.
                for (size_t i = 0; i < 4; i++) bytes[position + i] = static_cast<uint8_t>(word >> (8 * i));
                break;
            }
            case 2:
                bytes.erase(at(position), at(end));
                break;
            case 3: {
                // Copied out first, because insert must not get iterators into the vector that it
                // changes.
                const Bytes part(at(position), at(end));
                bytes.insert(at(position), part.begin(), part.end());
                break;
            }
            case 4:
                std::fill(at(position), at(end), random.Below(2) ? 0 : 0xFF);
                break;
            default:
                // Only one in three of these draws cuts, as a cut loses all that follows. At
                // position 0 nothing is left, and the loop ends.
                if (random.Below(3) == 0) bytes.resize(position);
        }
    }
    return bytes;
}

std::string Fuzzer::Mutate(const std::string& text) {
    const Bytes mutated = Mutate(Bytes(text.begin(), text.end()));
    return {mutated.begin(), mutated.end()};
}
