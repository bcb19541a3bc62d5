#version 330
in vec4 surface;

out vec4 result;

void main()
{
    result = vec4(surface.rgb, 1.0);
}
