/*
 * Keeps and finds response headers under lower-case names, so that their case does not matter, and
 * tests headers for characters that would end a line early.
 */
#include "engine/network/Http.h"

#include <algorithm>
#include <boost/algorithm/string/case_conv.hpp>

namespace {

bool IsOneLine(std::string_view text) {
    return std::ranges::none_of(text, [](char letter) { return letter == '\r' || letter == '\n' || letter == '\0'; });
}

}  // namespace

std::string HttpResponse::GetHeader(const std::string& name) const {
    const auto found = headers.find(boost::to_lower_copy(name));
    return found == headers.end() ? "" : found->second;
}

void HttpResponse::AddHeader(const std::string& name, std::string_view value) {
    std::string& values = headers[boost::to_lower_copy(name)];
    // Values "a" and "b" under one name become "a, b"; an empty first value leaves no stray comma.
    if (!values.empty()) values += ", ";
    values += value;
}

bool AreWellFormed(const HttpHeaders& headers) {
    return std::ranges::all_of(headers,
                               [](const auto& header) { return IsOneLine(header.first) && IsOneLine(header.second); });
}
