#pragma once

#include <array>
#include <cstdint>

/// Hides a byte among the bits of a random number. It is no cipher.
class SwizzleCrypto {
public:
    /// For each bit of the byte, the bit of the number (modulo 32) that carries it. All must differ.
    using SwizzleMap = std::array<unsigned, 8>;

    explicit SwizzleCrypto(const SwizzleMap& swizzleMap) : swizzleMap(swizzleMap) {}

    uint32_t Encrypt(uint8_t byte) const;
    uint8_t DecryptByte(uint32_t number) const;

private:
    SwizzleMap swizzleMap;
};
