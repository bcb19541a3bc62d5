#version 330
// Mixes only pixels that differ from their neighbours. No pixel is read twice: without a graphics card that counts.
uniform sampler2D texture0;

out vec4 result;

void main()
{
    ivec2 at = ivec2(gl_FragCoord.xy), last = textureSize(texture0, 0) - 1;
    vec3 own = texelFetch(texture0, at, 0).rgb;
    vec3 around = 0.25 * (texelFetch(texture0, ivec2(max(at.x - 1, 0), at.y), 0).rgb + texelFetch(texture0, ivec2(min(at.x + 1, last.x), at.y), 0).rgb
        + texelFetch(texture0, ivec2(at.x, max(at.y - 1, 0)), 0).rgb + texelFetch(texture0, ivec2(at.x, min(at.y + 1, last.y)), 0).rgb);
    vec3 apart = abs(around - own);
    float edge = clamp((apart.r + apart.g + apart.b) * 6.0 - 0.2, 0.0, 1.0);
    result = vec4(mix(own, around, edge * 0.55), 1.0);
}
