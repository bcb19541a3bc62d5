#version 330
// Lit things: copies of a mesh, each with its own place, colour and glow.
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 rowX;
layout(location = 5) in vec4 rowY;
layout(location = 6) in vec4 rowZ;
layout(location = 7) in vec4 tint;
layout(location = 8) in vec4 glow;

uniform mat4 view;
uniform vec4 eye;
uniform vec4 hazeRange; // where it begins, 1 / its length, its thickness

out vec3 facing;
out vec3 toEye;
out vec4 surface;
out vec4 light;
out float haze;

void main()
{
    vec4 local = vec4(position, 1.0);
    vec3 world = vec3(dot(rowX, local), dot(rowY, local), dot(rowZ, local));

    // The inverse transpose, for things that are scaled along their own axes.
    vec3 x = vec3(rowX.x, rowY.x, rowZ.x), y = vec3(rowX.y, rowY.y, rowZ.y), z = vec3(rowX.z, rowY.z, rowZ.z);
    facing = normalize(x * (normal.x / dot(x, x)) + y * (normal.y / dot(y, y)) + z * (normal.z / dot(z, z)));

    gl_Position = vec4(world, 1.0) * view;
    toEye = eye.xyz - world;
    surface = color * tint;
    surface.rgb *= 0.82 + 0.18 * clamp(world.y * 0.3, 0.0, 1.0); // less light reaches what is close to the ground
    light = glow;
    haze = clamp((gl_Position.w - hazeRange.x) * hazeRange.y, 0.0, 1.0) * hazeRange.z;
}
