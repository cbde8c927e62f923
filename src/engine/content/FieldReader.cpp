/*
 * Counts mistakes and missing references while a file is read, turns the paths of references into
 * objects and back, and searches a tree by name. Error puts the keys of the living PathScopes in
 * front of its message, and the other functions of FieldReader report through it. A missing
 * reference also counts as an error, so the two counts overlap. PathTo gives paths with a leading
 * slash, which Resolve follows from the root.
 */
#include "engine/content/FieldReader.h"

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

bool IsTemplatePath(std::string_view path) {
    // Without a slash, find returns npos, and npos + 1 wraps around to 0. The folder is then empty
    // and matches nothing.
    const std::string_view folder = path.substr(0, path.find('/') + 1);
    return folder == "templates/" || folder == "panels/" || folder == "themes/" || folder == "vehicles/";
}

}  // namespace

void FieldReader::Error(std::string_view message) {
    m_Errors++;
    std::string line;
    for (const auto& keyOrIndex : m_Path) {
        // The first part is recognized by its address and gets no dot. Key "a" and index 1 give
        // "a.1: wants a number".
        if (&keyOrIndex != m_Path.data()) line += '.';
        if (const size_t* const index = std::get_if<size_t>(&keyOrIndex))
            line += std::to_string(*index);
        else
            line += std::get<std::string_view>(keyOrIndex);
    }
    if (!m_Path.empty()) line += ": ";
    line += message;
    if (IsSavedFile())
        mistakes.push_back(std::move(line));
    else
        LogError(m_File + ": " + line);
}

SceneObject* FieldReader::Resolve(std::string_view path) {
    SceneObject* found = nullptr;
    // "/" has to be compared before the test for a leading slash, which would look for a child
    // with an empty name.
    if (path == ".")
        found = owner;
    else if (path == "/")
        found = root;
    else if (IsTemplatePath(path))
        found = LoadTemplate(path);
    else if (path.starts_with('/'))
        found = root ? root->FindChild(path.substr(1)) : nullptr;
    else if (owner)
        found = owner->FindChild(path);
    if (!found) ReportMissingReference("finds no object '" + std::string(path) + "'");
    return found;
}

SceneObject* FieldReader::FindNearest(std::string_view name, bool (*fits)(SceneObject&)) {
    std::vector<SceneObject*> generation = root ? root->Children() : std::vector<SceneObject*>();
    while (!generation.empty()) {
        std::vector<SceneObject*> found, next;
        for (SceneObject* object : generation)
            if (object->name == name && fits(*object)) found.push_back(object);
        // The reading continues after this error, with the first of the two.
        if (found.size() > 1) {
            const FieldWriter paths{root};
            Error("is answered by both '" + paths.PathTo(found[0]) + "' and '" + paths.PathTo(found[1]) +
                  "'");
        }
        if (!found.empty()) return found[0];
        for (const SceneObject* object : generation)
            next.insert(next.end(), object->Children().begin(), object->Children().end());
        generation = std::move(next);
    }
    return nullptr;
}

void FieldReader::ReportMissingReference(std::string_view message) {
    m_MissingReferences++;
    Error(message);
}

std::string FieldWriter::PathTo(const SceneObject* target) const {
    std::string path;
    for (const SceneObject* object = target; object && object != root; object = object->Parent())
        path = "/" + object->name + path;
    return path.empty() ? "/" : path;
}

}  // namespace engine
