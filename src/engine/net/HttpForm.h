#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

// The body of a request: named texts and files. It is sent as a URL-encoded form if there are only texts,
// otherwise as multipart/form-data.
class HttpForm {
  public:
    struct Part {
        std::string name;
        std::string value;
        std::string filename;  // empty for texts
        std::string contentType;
    };
    struct Encoded {
        std::string contentType;
        std::string body;
    };

    void AddField(std::string name, std::string value);
    void AddField(std::string name, int value);
    // If `filename` is empty, `name` is used instead.
    void AddBinaryData(std::string name, std::span<const uint8_t> bytes, std::string filename = {},
                       std::string contentType = "application/octet-stream");

    const std::vector<Part>& Parts() const { return m_Parts; }
    Encoded Encode() const;

  private:
    std::vector<Part> m_Parts;
};

}  // namespace engine
