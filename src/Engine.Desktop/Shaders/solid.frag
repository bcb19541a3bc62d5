#version 330
in vec3 facing;
in vec4 toEye;
in vec4 surface;
in vec4 light;

uniform vec4 sun;
uniform vec4 sunColor;
uniform vec4 shadeColor;
uniform vec4 rimColor;

out vec4 result;

#ifdef WINDOW
uniform vec4 window; // its middle and half of its width, in pixels, and how near all is that stands before it

// Around the creature what stands before it is left out, with a soft edge. The alpha of its corners says how much of it is still there: up to one half for
// what fades as a whole, down to a shade, and from there on for what has a window.
float findRest()
{
    if (surface.a < 0.5) return max(surface.a * 2.0, 0.12);
    if (gl_FragCoord.w < window.w) return 1.0;
    vec2 aside = (gl_FragCoord.xy - window.xy) / window.z;
    float rest = mix(surface.a * 2.0 - 1.0, 1.0, smoothstep(2.0, 2.7, dot(aside, aside)));
    if (rest < 0.02) discard;
    return rest;
}
#else
float findRest() { return 1.0; }
#endif

void main()
{
#ifdef PLAIN
    result = vec4(surface.rgb, findRest());
#else
    vec3 n = facing * inversesqrt(dot(facing, facing));
    float towardsSun = dot(n, sun.xyz);
    float towardsEye = dot(n, toEye.xyz);

    float lit = clamp(towardsSun * 0.735 + 0.47, 0.0, 1.0);
    lit *= lit * (3.0 - 2.0 * lit);
    vec3 color = surface.rgb * (shadeColor.rgb + (sunColor.rgb - shadeColor.rgb) * lit + vec3(0.10, 0.12, 0.155) * max(n.y, 0.0)) + light.rgb;

    float edge = 1.0 - max(towardsEye, 0.0);
    color += rimColor.rgb * (edge * edge * edge);

    float shine = max((towardsSun + towardsEye) * toEye.w, 0.0);
    shine *= shine; shine *= shine; shine *= shine; shine *= shine; shine *= shine;
    result = vec4(color + shine * 0.3, findRest());
#endif
}
