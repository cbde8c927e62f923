/*
 * Collects the parts of a form and turns them into a request body together with the matching
 * content type. The Add functions only store parts; Encode picks the format, where a part with a
 * filename counts as a file.
 */
#include "engine/net/HttpForm.h"

#include <algorithm>

#include "engine/net/Url.h"

namespace engine {
namespace {

using FormParts = std::vector<HttpForm::Part>;

HttpForm::Encoded UrlEncoded(const FormParts& parts) {
    std::string body;
    for (const HttpForm::Part& part : parts) {
        // From the second part on, the body holds at least a '=', so this works even if the first
        // name and value are empty.
        if (!body.empty()) body += '&';
        body += Url::EncodeQueryValue(part.name) + '=' + Url::EncodeQueryValue(part.value);
    }
    return {"application/x-www-form-urlencoded", std::move(body)};
}

// Returns a boundary that occurs in none of the values. Otherwise a player's text could end its own field and
// start another one.
std::string BoundaryFor(const FormParts& parts) {
    // If a value contains "form-boundary-0-x", number 1 is tried next, and so on. Names needn't be
    // searched, because QuotedName encodes their line breaks and a boundary only counts at the
    // start of a line.
    for (int number = 0;; number++) {
        std::string boundary = "form-boundary-" + std::to_string(number) + "-x";
        const auto holdsIt = [&](const HttpForm::Part& part) {
            return part.value.find(boundary) != std::string::npos;
        };
        if (std::ranges::none_of(parts, holdsIt)) return boundary;
    }
}

std::string QuotedName(std::string_view name) {
    std::string quoted = "\"";
    for (const char c : name) {
        const bool wouldEndIt = c == '"' || c == '\\' || c == '\r' || c == '\n';
        quoted += wouldEndIt ? Url::EncodeQueryValue({&c, 1}) : std::string(1, c);
    }
    return quoted + '"';
}

HttpForm::Encoded Multipart(const FormParts& parts) {
    const std::string boundary = BoundaryFor(parts);
    std::string body;
    for (const HttpForm::Part& part : parts) {
        body += "--" + boundary + "\r\nContent-Disposition: form-data; name=" + QuotedName(part.name);
        if (!part.filename.empty())
            body += "; filename=" + QuotedName(part.filename) + "\r\nContent-Type: " + part.contentType;
        // The empty line ends the part's headers. The line break after the value belongs to the
        // next boundary, not to the value, so binary data arrives unchanged.
        body.append("\r\n\r\n").append(part.value).append("\r\n");
    }
    body += "--" + boundary + "--\r\n";
    return {"multipart/form-data; boundary=" + boundary, std::move(body)};
}

}  // namespace

void HttpForm::AddField(std::string name, std::string value) {
    m_Parts.push_back({std::move(name), std::move(value), {}, {}});
}

void HttpForm::AddField(std::string name, int value) {
    AddField(std::move(name), std::to_string(value));
}

void HttpForm::AddBinaryData(std::string name, std::span<const uint8_t> bytes, std::string filename,
                             std::string contentType) {
    // This has to come before `name` is moved from below.
    if (filename.empty()) filename = name;
    m_Parts.push_back(
        {std::move(name), {bytes.begin(), bytes.end()}, std::move(filename), std::move(contentType)});
}

HttpForm::Encoded HttpForm::Encode() const {
    // One file is enough to send all texts as multipart, too. A form without parts gives an empty
    // URL-encoded body.
    const bool hasFile =
        std::ranges::any_of(m_Parts, [](const Part& part) { return !part.filename.empty(); });
    return hasFile ? Multipart(m_Parts) : UrlEncoded(m_Parts);
}

}  // namespace engine
