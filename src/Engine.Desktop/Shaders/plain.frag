#version 330
in vec4 surface;

out vec4 result;

#include window.glsl

void main()
{
    result = vec4(mix(surface.rgb, vec3(1.0), openWindow()), 1.0);
}
