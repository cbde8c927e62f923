#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

// Named texts and files for the body of a request: url-encoded while there are only texts, else multipart.
class HttpForm {
  public:
    struct Part {
        std::string name;
        std::string value;
        std::string filename;  // empty for a text
        std::string contentType;
    };
    struct Encoded {
        std::string contentType;
        std::string body;
    };

    void AddField(std::string name, std::string value);
    void AddField(std::string name, int value);
    // Without a file name, the field's own stands in.
    void AddBinaryData(std::string name, std::span<const uint8_t> bytes, std::string filename = {},
                       std::string contentType = "application/octet-stream");

    const std::vector<Part>& Parts() const { return m_Parts; }
    Encoded Encode() const;

  private:
    std::vector<Part> m_Parts;
};

}  // namespace engine
