/*
 * Splits an absolute address into its parts with libcurl's own URL parser.
 */
#include "engine/network/Url.h"

#include <curl/curl.h>

#include <memory>

namespace {

std::string GetPart(CURLU* url, CURLUPart part, unsigned flags = 0) {
    char* text = nullptr;
    // A part that the address lacks comes out empty.
    if (curl_url_get(url, part, &text, flags) != CURLUE_OK) return "";
    const std::unique_ptr<char, decltype(&curl_free)> owner(text, curl_free);
    return text;
}

}  // namespace

std::optional<Url> Url::Parse(const std::string& text) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    // The parser reads a C string and would ignore all that follows a zero byte.
    if (text.find('\0') != text.npos) return std::nullopt;
    // The flag admits schemes unknown to libcurl, so callers check the scheme themselves.
    if (curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK)
        return std::nullopt;

    // "/a%20b?c=1" gives the path "/a b" and the target "/a%20b?c=1".
    const std::string query = GetPart(url.get(), CURLUPART_QUERY);
    return Url{.scheme = GetPart(url.get(), CURLUPART_SCHEME),
               .host = GetPart(url.get(), CURLUPART_HOST),
               .port = GetPart(url.get(), CURLUPART_PORT),
               .path = GetPart(url.get(), CURLUPART_PATH, CURLU_URLDECODE),
               .target = GetPart(url.get(), CURLUPART_PATH) + (query.empty() ? "" : "?" + query)};
}
