#version 330
// As solid things, but one sees through them, and they can dissolve.
in vec3 facing;
in vec3 toEye;
in vec4 surface;
in vec4 light;
in float haze;

uniform vec4 sun;
uniform vec4 sunColor;
uniform vec4 shadeColor;
uniform vec4 rimColor;
uniform vec4 hazeColor;

out vec4 result;

void main()
{
    float grain = fract(sin(dot(floor(toEye.xy * 6.0), vec2(12.9898, 78.233))) * 43758.5453);
    if (grain < light.a) discard;

    vec3 n = normalize(facing);
    vec3 v = normalize(toEye);
    float lit = smoothstep(0.18, 0.86, dot(n, sun.xyz) * 0.5 + 0.5);
    vec3 color = surface.rgb * mix(shadeColor.rgb, sunColor.rgb, lit);
    float edge = 1.0 - max(dot(n, v), 0.0);
    color += rimColor.rgb * (edge * edge * edge * rimColor.a);
    result = vec4(mix(color + light.rgb, hazeColor.rgb, haze) * surface.a, surface.a);
}
