#include "server/realtime/Pushes.h"

void Pushes::Send(Call&, const std::string&, const YKMessageResponse&) {}

void Pushes::Post(Call&, const std::string&, const JsonValue&) {}
