#include "support/LogCapture.h"

LogCapture::LogCapture()
    : previous(Log::Redirect([this](Log::Level level, std::string_view text) {
          if (level == Log::Level::Warning) warnings.emplace_back(text);
          if (level == Log::Level::Error) errors.emplace_back(text);
      })) {}

LogCapture::~LogCapture() {
    Log::Redirect(std::move(previous));
}
