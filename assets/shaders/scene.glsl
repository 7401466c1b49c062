// What a camera tells every shader that it draws with.
uniform mat4 model;
uniform mat4 view;
uniform mat4 projection;
uniform vec4 viewport;  // corner and size in pixels

uniform int lightCount;
uniform vec4 lightPlaces[4];  // w = 0: the direction towards the light, w = 1: its place
uniform vec4 lightColors[4];  // w: the range
