#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ForEach.h"

// A record or component declares FIELDS(ItsName) in its header. Its .cpp file includes
// engine/content/FieldValues.h and lists the fields once:
//
//     FIELDS_OF(Rock, m_Height, m_Material, Optional, m_Shadow)
//
// This list is used for content files, for saved files and for copying. A class whose base class also has
// fields names the base class first: FIELDS_OF_DERIVED(Toggle, Widget, m_IsOn). In a panel, references after
// the word Optional may lead nowhere.
namespace engine {

class Component;
class Json;
class FieldReader;
class FieldWriter;
class CopyMap;

// Functions for one type of field. FieldValues.h creates them, so that only .cpp files with FIELDS_OF need to
// know the C++ type.
struct FieldValueType {
    void (*read)(void* value, const Json& json, FieldReader& reader);
    Json (*write)(const void* value, FieldWriter& writer);
    void (*copy)(void* to, const void* from, const CopyMap& copies);
    // Sets a reference that a panel's file leaves out to the widget with this name. Null for all other types.
    bool (*findByName)(void* value, std::string_view name, FieldReader& reader);
};

// One field of a record or component.
struct Field {
    const char* name;
    void* (*address)(void* owner);
    const FieldValueType* type;
    bool optional = false;
};

// The update functions that a component can override.
enum Passes { FixedUpdatePass = 1, UpdatePass = 2, LateUpdatePass = 4 };

// The fields of a record or component, and how to create a component.
struct TypeInfo {
    const char* name = "";             // without namespaces
    const TypeInfo* parent = nullptr;  // the base class, whose fields come first
    void* (*toParent)(void*) = nullptr;
    std::vector<Field> fields;
    Component* (*make)() = nullptr;          // creates a component; null for records and abstract components
    void* (*toOwner)(Component&) = nullptr;  // converts a component to the owner that Field::address needs
    int passes = 0;                          // the update functions that a component overrides, as flags

    bool IsA(const TypeInfo& other) const;
    const Field* Find(std::string_view fieldName) const;  // also finds fields of the base classes
};

const TypeInfo* FindComponentType(std::string_view name);
bool RegisterComponentType(const TypeInfo& type);

const char* NameWithoutNamespaces(const char* name);

// For a panel: sets each reference that the file leaves out to the widget with the field's name.
void FindFieldsByName(const TypeInfo& type, void* owner, const Json& json, FieldReader& reader);

// ReadFields, WriteFields and CopyFields handle all fields, those of the base classes first.
void ReadFields(const TypeInfo& type, void* owner, const Json& json, FieldReader& reader);
void ReadField(const TypeInfo& type, void* owner, const std::string& key, const Json& value,
               FieldReader& reader);
// Leaves out fields that have the same value in `defaults`, if that isn't null.
Json WriteFields(const TypeInfo& type, const void* owner, FieldWriter& writer,
                 const void* defaults = nullptr);
void CopyFields(const TypeInfo& type, void* to, const void* from, const CopyMap& copies);

// The type of the word Optional in FIELDS_OF.
struct OptionalFields {};

}  // namespace engine

#define FIELDS(Type)                                                     \
  public:                                                                \
    static const engine::TypeInfo& StaticType();                         \
    [[maybe_unused]] static constexpr engine::OptionalFields Optional{}; \
    using TypeWithFields = Type;
