#version 330
in vec3 faded;
flat in vec4 surface;
flat in float sharpness;
flat in vec3 towardsHaze;

uniform vec4 hazeRange;

out vec4 result;

#ifdef MARK
uniform vec4 halo; // the creature's middle and half of its width, in pixels

// A mark is seen through all that stands there, but passes behind the creature.
float besideCreature()
{
    vec2 aside = (gl_FragCoord.xy - halo.xy) / halo.z;
    return clamp(dot(aside, aside) - 2.6, 0.0, 1.0);
}
#else
float besideCreature() { return 1.0; }
#endif

void main()
{
    float inside = clamp(sharpness - dot(faded.xy, faded.xy), 0.0, 1.0);
    float haze = clamp(faded.z, hazeRange.w, hazeRange.z);
    result = vec4(surface.rgb + towardsHaze * haze, surface.a) * (inside * inside * besideCreature());
}
