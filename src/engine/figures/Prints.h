#pragma once

#include <string>
#include <vector>

class JsonView;

/// What is printed on one member of a figure file's cast, as SVG pictures of 96 x 96: the chest, then a face for each
/// of the file's expressions.
std::vector<std::string> ComposePrints(JsonView file, JsonView figure);
