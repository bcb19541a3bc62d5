#version 330
in vec3 faded;
flat in vec4 surface;
flat in vec4 towardsHaze;

uniform vec4 hazeRange;

out vec4 result;

void main()
{
    float inside = max(1.3 - 1.3 * dot(faded.xy, faded.xy), 0.0);
    float alpha = surface.a * min(inside * inside, 1.0);
    float haze = clamp(faded.z, hazeRange.w, hazeRange.z);
    result = vec4((surface.rgb + towardsHaze.rgb * haze) * alpha, alpha * towardsHaze.w);
}
