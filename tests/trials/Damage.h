#pragma once

#include <cstdint>
#include <string>

#include "engine/content/Content.h"
#include "engine/core/Dice.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"

// Spoils files as accidents and ill will do: one seed, one and the same damage.
class Damage {
  public:
    explicit Damage(uint32_t seed) : dice(seed) {}

    // In one place or several: numbers at their limits, missing, doubled and repeated entries, odd texts, ids
    // that are those of others.
    enum class Types { Kept, Any };
    engine::Json Hurt(const engine::Json& tree, Types types);
    // Bytes changed, lost, doubled or cut off. Most are left whole.
    engine::Bytes Hurt(engine::Bytes bytes);
    std::string Hurt(const std::string& text);
    template <class Record>
    Record HurtRecord(const Record& record) {
        Record hurt;
        const engine::Json tree = Hurt(engine::RecordToJson(Record::StaticType(), &record), Types::Kept);
        engine::RecordFromJson(Record::StaticType(), &hurt, tree);  // without what no record can hold
        return hurt;
    }

    engine::Dice dice;

  private:
    engine::Json HurtOnce(const engine::Json& tree, Types types);
    engine::Json Other(const engine::Json& value, Types types);
    engine::Json OtherList(const engine::Json& list);
    engine::Json OtherNumber(const engine::Json& number);
    std::string OtherText();

    std::string m_SeenText;  // of another place
};
