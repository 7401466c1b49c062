#pragma once

#include <string>
#include <string_view>

/// Masks bytes with a repeating mask, as the server does with some settings and files. It keeps them from being
/// read at a glance; it is no cipher. The masks are settings of those who use it.
class XorCrypto {
public:
    /// Throws for an empty mask.
    explicit XorCrypto(std::string mask);

    /// Undoes itself.
    std::string Xor(std::string bytes) const;
    /// `Xor`, then Base64.
    std::string Encrypt(std::string text) const;
    /// Throws for a text that is not Base64.
    std::string Decrypt(std::string_view base64) const;

private:
    std::string mask;
};
