#pragma once

#include <cstdint>
#include <string>

#include "engine/content/Content.h"
#include "engine/core/Dice.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"

// Damages data at random, as accidents and attacks do. The same seed always does the same damage.
class Damage {
  public:
    explicit Damage(uint32_t seed) : dice(seed) {}

    // Damages one value or several: with numbers at their limits, lost, doubled and repeated entries, odd
    // texts, and ids that belong to something else. Types::Kept keeps the type of each value.
    enum class Types { Kept, Any };
    engine::Json Hurt(const engine::Json& tree, Types types);
    // Changes, removes, repeats or cuts off some bytes. Three of four times, everything stays whole.
    engine::Bytes Hurt(engine::Bytes bytes);
    std::string Hurt(const std::string& text);
    template <class Record>
    Record HurtRecord(const Record& record) {
        Record hurt;
        const engine::Json tree = Hurt(engine::RecordToJson(Record::StaticType(), &record), Types::Kept);
        engine::RecordFromJson(Record::StaticType(), &hurt, tree);  // drops what the record has no field for
        return hurt;
    }

    engine::Dice dice;

  private:
    engine::Json HurtOnce(const engine::Json& tree, Types types);
    engine::Json Other(const engine::Json& value, Types types);
    engine::Json OtherList(const engine::Json& list);
    engine::Json OtherNumber(const engine::Json& number);
    std::string OtherText();

    std::string m_SeenText;  // a text from elsewhere in the data, which may be an id
};
