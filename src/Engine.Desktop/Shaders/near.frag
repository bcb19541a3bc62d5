#version 330
in vec4 surface;

out vec4 result;

// Of a thing through which one sees, only how much of it is left.
void main()
{
    result = vec4(surface.a);
}
