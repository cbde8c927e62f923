#pragma once

#include <cstdint>
#include <string>

#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"

// Damages data at random, as accidents and attacks do. The same seed always does the same damage.
class Fuzzer {
  public:
    explicit Fuzzer(uint32_t seed) : random(seed) {}

    // Damages one value or several: with numbers at their limits, lost, doubled and repeated entries, odd
    // texts, and ids that belong to something else. Types::Kept keeps the type of each value.
    enum class Types { Kept, Any };
    engine::Json Mutate(const engine::Json& tree, Types types);
    // Changes, removes, repeats or cuts off some bytes. Three of four times, everything stays whole.
    engine::Bytes Mutate(engine::Bytes bytes);
    std::string Mutate(const std::string& text);
    template <class Record>
    Record MutateRecord(const Record& record) {
        Record mutated;
        const engine::Json tree = Mutate(engine::RecordToJson(Record::StaticType(), &record), Types::Kept);
        engine::RecordFromJson(Record::StaticType(), &mutated, tree);  // drops unknown fields
        return mutated;
    }

    engine::Random random;

  private:
    engine::Json MutateOnce(const engine::Json& tree, Types types);
    engine::Json MutateValue(const engine::Json& value, Types types);
    engine::Json MutateList(const engine::Json& list);
    engine::Json MutateNumber(const engine::Json& number);
    std::string RandomText();

    std::string m_SeenText;  // a text from elsewhere in the data, which may be an id
};
