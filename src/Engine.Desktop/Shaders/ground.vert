#version 330
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 picture;
layout(location = 3) in vec4 color;

uniform mat4 view;

out vec2 faded;
out vec4 surface;
out float away;

void main()
{
    gl_Position = vec4(position.x, position.y + 0.03, position.z, 1.0) * view; // just over the tops of solid things
    away = gl_Position.w;
    faded = picture;
    surface = color;
}
