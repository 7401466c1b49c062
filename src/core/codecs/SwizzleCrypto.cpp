/*
 * Scatters the bits of a byte over a random 32-bit number and gathers them again by the same map.
 */
#include "core/codecs/SwizzleCrypto.h"

#include <bitset>

#include "core/util/QelRandom.h"

uint32_t SwizzleCrypto::Encrypt(uint8_t byte) const {
    const std::bitset<8> hidden(byte);
    std::bitset<32> carrier(QelRandom::GetBits());
    // With 35 as the first entry, bit 0 travels in bit 3, as 35 % 32 is 3.
    for (size_t i = 0; i < hidden.size(); ++i) carrier[swizzleMap[i] % carrier.size()] = hidden[i];
    return static_cast<uint32_t>(carrier.to_ulong());
}

uint8_t SwizzleCrypto::DecryptByte(uint32_t number) const {
    const std::bitset<32> carrier(number);
    std::bitset<8> hidden;
    for (size_t i = 0; i < hidden.size(); ++i) hidden[i] = carrier[swizzleMap[i] % carrier.size()];
    return static_cast<uint8_t>(hidden.to_ulong());
}
