#version 330
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 picture;
layout(location = 3) in vec4 color;

uniform mat4 view;

out vec2 place;
out vec4 tint;

void main()
{
    gl_Position = vec4(position, 1.0) * view;
    place = picture;
    tint = vec4(color.rgb * color.a, color.a);
}
