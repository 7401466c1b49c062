#pragma once

class TemplateNode;

/// Reads the keys that say where a node's object stands: anchor, pivot, box, at, inset, turn and scale.
void PlaceNode(TemplateNode& node);
