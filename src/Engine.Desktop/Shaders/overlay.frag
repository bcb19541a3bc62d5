#version 330
in vec2 place;
in vec4 tint;

uniform sampler2D pictures;

out vec4 result;

void main()
{
    result = texture(pictures, place) * tint;
#ifdef HIDING // the alpha that is already in the picture tells how much of it is seen here
    if (result.a < 0.5) discard;
    result = vec4(result.rgb / result.a, 1.0);
#endif
}
