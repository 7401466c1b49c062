#pragma once

#include <memory>

class JsonView;
class Mesh;

/// In a template a mesh is "Ball" or "Quad" (facing +z), each one unit across and centred on its object.
/// Their vertices hold a position and a normal.
void ReadField(JsonView json, std::shared_ptr<Mesh>& mesh);
