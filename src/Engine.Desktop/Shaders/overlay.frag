#version 330
in vec2 place;
in vec4 tint;

uniform sampler2D pictures;

out vec4 result;

void main()
{
    result = texture(pictures, place) * tint;
}
