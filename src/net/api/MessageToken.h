#pragma once

#include <cstdint>

#include "engine/base/Hold.h"

/// How new the messages are that the dispatcher is applying: the token of their reply or push. Of two, the larger one
/// is the newer one; 0 stands for messages without a token.
class MessageToken {
public:
    static int64_t Get() { return current; }
    [[nodiscard]] static Hold Set(int64_t token) {
        current = token;
        return Hold([] { current = 0; });
    }

private:
    static inline int64_t current = 0;
};
