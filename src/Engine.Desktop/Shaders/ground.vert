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
    gl_Position = vec4(position, 1.0) * view;
    away = gl_Position.w;
    gl_Position.z -= 0.0004 * gl_Position.w; // flat things lie over the tops of solid ones
    faded = picture;
    surface = color;
}
