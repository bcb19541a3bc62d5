#version 330
in vec2 faded;
in vec4 surface;
in float away;

uniform vec4 hazeRange;
uniform vec4 hazeColor;

out vec4 result;

void main()
{
    float inside = max(1.0 - dot(faded, faded), 0.0);
    float alpha = surface.a * inside * inside;
    float haze = clamp((away - hazeRange.x) * hazeRange.y, 0.0, 1.0) * hazeRange.z;
    result = vec4(mix(surface.rgb, hazeColor.rgb, haze) * alpha, alpha);
}
