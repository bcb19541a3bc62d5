#version 330
in vec3 facing;
in vec3 toEye;
in vec4 surface;
in vec4 light;
in float haze;

uniform vec4 sun; // towards it
uniform vec4 sunColor;
uniform vec4 shadeColor;
uniform vec4 rimColor;
uniform vec4 hazeColor;

out vec4 result;

void main()
{
    vec3 n = normalize(facing);
    vec3 v = normalize(toEye);
    float lit = smoothstep(0.18, 0.86, dot(n, sun.xyz) * 0.5 + 0.5);
    vec3 color = surface.rgb * (mix(shadeColor.rgb, sunColor.rgb, lit) + vec3(0.10, 0.12, 0.155) * max(n.y, 0.0));

    float edge = 1.0 - max(dot(n, v), 0.0);
    color += rimColor.rgb * (edge * edge * edge * rimColor.a);

    float shine = max(dot(n, normalize(sun.xyz + v)), 0.0);
    shine *= shine; shine *= shine; shine *= shine; shine *= shine; shine *= shine;
    color += shine * 0.3;

    result = vec4(mix(color + light.rgb, hazeColor.rgb, haze), 1.0);
}
