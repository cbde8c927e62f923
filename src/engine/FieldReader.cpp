/*
 * Reports mistakes together with their file and place, and translates between paths and scene
 * objects in both directions.
 */
#include "engine/FieldReader.h"

#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

namespace engine {

void FieldReader::Error(std::string_view message) {
    m_Errors++;
    std::string line = m_File + ": ";
    // Parts a and b in x.json put "x.json: a.b: " before the message.
    for (size_t i = 0; i < m_Place.size(); i++) line += (i ? "." : "") + m_Place[i];
    if (!m_Place.empty()) line += ": ";
    LogError(line.append(message));
}

// A path that fits none of the special forms is sought below the owner. Each failure, even for
// want of an owner or root, is reported as an error and gives null.
SceneObject* FieldReader::Resolve(std::string_view path) {
    SceneObject* found = nullptr;
    if (path == ".")
        found = owner;
    else if (path == "/")
        found = root;
    else if (path.starts_with("templates/") || path.starts_with("panels/"))
        found = LoadTemplate(path);
    else if (path.starts_with('/'))
        found = root ? root->FindChild(path.substr(1)) : nullptr;
    else if (owner)
        found = owner->FindChild(path);
    if (!found) Error("finds no object '" + std::string(path) + "'");
    return found;
}

std::string FieldWriter::PathTo(const SceneObject* target) const {
    std::string path;
    // Climbs from the target and puts each name in front, so c within b below the root gives
    // "/b/c", which Resolve() can follow from the same root.
    for (const SceneObject* object = target; object && object != root; object = object->Parent())
        path = "/" + object->name + path;
    return path.empty() ? "/" : path;
}

}  // namespace engine
