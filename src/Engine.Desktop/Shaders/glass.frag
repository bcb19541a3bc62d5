#version 330
// As solid things, but one sees through them, and they can dissolve.
in vec3 facing;
in vec4 toEye;
in vec4 surface;
in vec4 light;

uniform vec4 sun;
uniform vec4 rimColor;

out vec4 result;

void main()
{
    float grain = fract(sin(dot(floor(gl_FragCoord.xy / 3.0), vec2(12.9898, 78.233))) * 43758.5453);
    if (grain < light.a) discard;

    vec3 n = normalize(facing);
    float lit = clamp(dot(n, sun.xyz) * 0.7 + 0.43, 0.0, 1.0);
    lit *= lit * (3.0 - 2.0 * lit);
    float edge = 1.0 - max(dot(n, toEye.xyz), 0.0);
    vec3 color = surface.rgb * lit + light.rgb + rimColor.rgb * (edge * edge * edge);
    result = vec4(color * surface.a, surface.a);
}
