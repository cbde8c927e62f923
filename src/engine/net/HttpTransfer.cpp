#include "engine/net/HttpTransfer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/net/Url.h"

namespace engine {
namespace {

constexpr long MaxRedirects = 8;
constexpr long IdleTimeoutSeconds = 60;
constexpr long BytesPerRead = 256 << 10;  // large, because the connection is read only once in a frame

// Returns false for texts with control characters. A line break in a header would start another header.
bool FitsInHeader(std::string_view text) {
    return std::ranges::none_of(text, [](unsigned char c) { return c < ' '; });
}

// Whether libcurl or Receive has refused the address or the reply. All other failures are trouble on the way.
bool IsRefusal(CURLcode result) {
    return result == CURLE_WRITE_ERROR || result == CURLE_URL_MALFORMAT ||
           result == CURLE_UNSUPPORTED_PROTOCOL || result == CURLE_TOO_MANY_REDIRECTS;
}

}  // namespace

HttpTransfer::HttpTransfer(const HttpRequest& request, CURLM* multi)
    : m_Multi(multi), m_Url(request.url), m_MaxBytes(request.maxBytes) {
    if (!Url::IsWeb(m_Url))
        *m_Reply = {.error = "There is no address in http or https", .isRefused = true};
    else if (request.bearerToken && !FitsInHeader(*request.bearerToken))
        *m_Reply = {.error = "The token is damaged", .isRefused = true};
    else if (!Start(request))
        End(CURLE_FAILED_INIT);
}

HttpTransfer::~HttpTransfer() {
    Close();
}

bool HttpTransfer::Start(const HttpRequest& request) {
    m_Handle = Curl().curl_easy_init();
    if (!m_Handle) return false;
    SetRoute();
    SetTimeouts(request.timeoutSeconds);
    SetMethod(request);
    // libcurl leaves out this header when a redirect leads to another host, port or scheme.
    if (request.bearerToken) AddHeader("Authorization: Bearer " + *request.bearerToken);
    AddHeader("Expect:");  // turns off "Expect: 100-continue", which would delay the request's body
    Curl().curl_easy_setopt(m_Handle, CURLOPT_HTTPHEADER, m_Headers);
    // Accepts compressed replies; m_MaxBytes limits their unpacked size.
    Curl().curl_easy_setopt(m_Handle, CURLOPT_ACCEPT_ENCODING, "");
    Curl().curl_easy_setopt(m_Handle, CURLOPT_BUFFERSIZE, BytesPerRead);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_WRITEFUNCTION, Receive);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_WRITEDATA, this);
    return Curl().curl_multi_add_handle(m_Multi, m_Handle) == CURLM_OK;
}

void HttpTransfer::SetRoute() {
    Curl().curl_easy_setopt(m_Handle, CURLOPT_URL, m_Url.c_str());
    // By default, libcurl removes "." and ".." from the path, which would lead to another address.
    Curl().curl_easy_setopt(m_Handle, CURLOPT_PATH_AS_IS, 1L);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_PROTOCOLS_STR, "http,https");
    // An encrypted request is never redirected to an address without encryption.
    Curl().curl_easy_setopt(m_Handle, CURLOPT_REDIR_PROTOCOLS_STR,
                            Url::IsEncrypted(m_Url) ? "https" : "http,https");
    Curl().curl_easy_setopt(m_Handle, CURLOPT_FOLLOWLOCATION, 1L);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_MAXREDIRS, MaxRedirects);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_SSL_VERIFYPEER, 1L);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_SSL_VERIFYHOST, 2L);
    // A proxy would connect to a service on its own machine instead of this one.
    if (Url::IsLoopback(m_Url)) Curl().curl_easy_setopt(m_Handle, CURLOPT_PROXY, "");
}

void HttpTransfer::SetTimeouts(float timeoutSeconds) {
    Curl().curl_easy_setopt(m_Handle, CURLOPT_NOSIGNAL, 1L);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_TIMEOUT_MS,
                            static_cast<long>(std::ceil(timeoutSeconds * 1000.0f)));
    Curl().curl_easy_setopt(m_Handle, CURLOPT_CONNECTTIMEOUT, IdleTimeoutSeconds);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_LOW_SPEED_TIME, IdleTimeoutSeconds);
}

void HttpTransfer::SetMethod(const HttpRequest& request) {
    if (request.method == HttpMethod::Get) return;
    if (request.method == HttpMethod::Delete) {
        Curl().curl_easy_setopt(m_Handle, CURLOPT_CUSTOMREQUEST, "DELETE");
        return;
    }
    if (request.method == HttpMethod::Put) Curl().curl_easy_setopt(m_Handle, CURLOPT_CUSTOMREQUEST, "PUT");
    HttpForm::Encoded form = request.form.Encode();
    AddHeader("Content-Type: " + form.contentType);
    m_SentBody = std::move(form.body);
    Curl().curl_easy_setopt(m_Handle, CURLOPT_POSTFIELDSIZE_LARGE,
                            static_cast<curl_off_t>(m_SentBody.size()));
    Curl().curl_easy_setopt(m_Handle, CURLOPT_POSTFIELDS, m_SentBody.data());
}

void HttpTransfer::AddHeader(const std::string& line) {
    if (curl_slist* longer = Curl().curl_slist_append(m_Headers, line.c_str())) m_Headers = longer;
}

size_t HttpTransfer::Receive(char* data, size_t, size_t count, void* self) {
    auto& transfer = *static_cast<HttpTransfer*>(self);
    std::vector<uint8_t>& body = transfer.m_Reply->body;
    // Returning less than `count` makes libcurl stop with CURLE_WRITE_ERROR.
    if (count > transfer.m_MaxBytes - body.size()) return 0;
    body.insert(body.end(), data, data + count);
    return count;
}

std::string HttpTransfer::CurrentUrl() const {
    const char* url = nullptr;
    if (m_Handle) Curl().curl_easy_getinfo(m_Handle, CURLINFO_EFFECTIVE_URL, &url);
    return url && *url ? url : m_Url;
}

void HttpTransfer::End(CURLcode result) {
    if (result == CURLE_OK) {
        Curl().curl_easy_getinfo(m_Handle, CURLINFO_RESPONSE_CODE, &m_Reply->status);
        if (m_Reply->HasFailed()) m_Reply->error = "HTTP status " + std::to_string(m_Reply->status);
    } else {
        *m_Reply = {.isRefused = IsRefusal(result)};
        m_Reply->error =
            result == CURLE_WRITE_ERROR ? "The reply is too large" : Curl().curl_easy_strerror(result);
    }
    Close();
}

void HttpTransfer::Close() {
    if (!m_Handle) return;
    Curl().curl_multi_remove_handle(m_Multi, m_Handle);
    Curl().curl_easy_cleanup(std::exchange(m_Handle, nullptr));
    Curl().curl_slist_free_all(std::exchange(m_Headers, nullptr));
}

}  // namespace engine
