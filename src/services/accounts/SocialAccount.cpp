#include "services/accounts/SocialAccount.h"

#include <unistd.h>

#include "core/codecs/Md5.h"
#include "engine/files/ReadFile.h"

namespace {

/// It is the same for all profiles of this user on this computer, and does not tell which computer that is.
std::string GetComputerUserId() {
    return Md5Sum(fmt::format("slambuckle {} {}", ReadWholeFile("/etc/machine-id").value_or(""), getuid()));
}

}  // namespace

const std::vector<SocialAccount>& SocialAccount::List() {
    static const std::vector<SocialAccount> accounts{
        {"fb_doris", "Auntie Doris", "doris"},
        {"fb_marvin", "Marvin Popcorn", "marvin"},
        {"fb_lou", "Lou from Row Three", "lou"},
        {"ai_" + GetComputerUserId(), "!!ACCOUNT_OF_COMPUTER", "computer"},
    };
    return accounts;
}

const SocialAccount* SocialAccount::Find(const std::string& alias) {
    const auto found = std::ranges::find(List(), alias, &SocialAccount::alias);
    return found == List().end() ? nullptr : &*found;
}
