#include "engine/network/Http.h"

#include <algorithm>
#include <cctype>

namespace {

std::string ToLowerCase(std::string text) {
    for (char& letter : text) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

bool IsOneLine(std::string_view text) {
    return std::ranges::none_of(text, [](char letter) { return letter == '\r' || letter == '\n' || letter == '\0'; });
}

}  // namespace

std::string HttpResponse::GetHeader(std::string name) const {
    const auto found = headers.find(ToLowerCase(std::move(name)));
    return found == headers.end() ? "" : found->second;
}

void HttpResponse::AddHeader(std::string name, std::string_view value) {
    std::string& values = headers[ToLowerCase(std::move(name))];
    if (!values.empty()) values += ", ";
    values += value;
}

bool AreWellFormed(const HttpHeaders& headers) {
    return std::ranges::all_of(headers,
                               [](const auto& header) { return IsOneLine(header.first) && IsOneLine(header.second); });
}
