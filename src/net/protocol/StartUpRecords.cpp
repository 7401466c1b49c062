/*
 * Tells whether a reply names an archive, and derives the version file addresses from a server's
 * base address.
 */
#include "net/protocol/StartUpRecords.h"

#include "core/util/Strings.h"

bool GetArchiveUrlRequest::Reply::HasArchive() const {
    return !url.empty() && !EqualsIgnoringCase(url, "none");
}

void ServerAddress::SetServerUrl(std::string url) {
    serverUrl = url.ends_with('/') ? std::move(url) : url + '/';
    odlVersionUrl = odbVersionUrl = serverUrl + "files/bundles/gr_ODL_version.json";
}
