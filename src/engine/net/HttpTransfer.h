#pragma once

#include "engine/net/CurlLibrary.h"

#include <memory>

#include "engine/net/Http.h"

namespace engine {

// A request while libcurl handles it, and its reply. Used only by Http.cpp.
class HttpTransfer {
  public:
    // If the request can't be sent, HasEnded() is already true afterwards, and Reply() says why.
    HttpTransfer(const HttpRequest& request, CURLM* multi);
    ~HttpTransfer();
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    bool Has(const CURL* handle) const { return handle == m_Handle; }
    bool HasEnded() const { return !m_Handle; }
    std::string CurrentUrl() const;  // after the redirects so far
    void End(CURLcode result);
    // Shared, because another thread may still read the reply after the request was cancelled.
    std::shared_ptr<const HttpReply> Reply() const { return m_Reply; }

  private:
    bool Start(const HttpRequest& request);
    void SetRoute();
    void SetTimeouts(float timeoutSeconds);
    void SetMethod(const HttpRequest& request);
    void AddHeader(const std::string& line);
    void Close();
    static size_t Receive(char* data, size_t, size_t count, void* self);

    CURLM* m_Multi;
    CURL* m_Handle = nullptr;
    curl_slist* m_Headers = nullptr;
    std::string m_Url;
    std::string m_SentBody;
    size_t m_MaxBytes;
    std::shared_ptr<HttpReply> m_Reply = std::make_shared<HttpReply>();
};

}  // namespace engine
