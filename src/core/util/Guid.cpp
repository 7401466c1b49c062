#include "core/util/Guid.h"

#include <boost/uuid/random_generator.hpp>
#include <boost/uuid/string_generator.hpp>
#include <boost/uuid/uuid_io.hpp>
#include <stdexcept>

std::string NewGuid() {
    return to_string(boost::uuids::random_generator()());
}

// The library also reads other ways to write a guid.
bool IsGuid(std::string_view text) {
    try {
        return to_string(boost::uuids::string_generator()(text.begin(), text.end())) == text;
    } catch (const std::runtime_error&) {
        return false;
    }
}
