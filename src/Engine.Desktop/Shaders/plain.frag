#version 330
in vec4 surface;

out vec4 result;

#include window.glsl

void main()
{
    openWindow();
    result = vec4(surface.rgb, 1.0);
}
