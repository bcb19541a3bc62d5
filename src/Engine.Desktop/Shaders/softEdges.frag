#version 330
// Mixes each pixel with its neighbours along the edge that it lies at, and hardly across: edges become smooth, and stay sharp.
// All places are known beforehand: without a graphics card any other one costs three times as much.
uniform sampler2D texture0;

in vec4 fragColor;

out vec4 result;

vec3 see(ivec2 place) { return texelFetch(texture0, place, 0).rgb; }

void main()
{
    ivec2 at = clamp(ivec2(gl_FragCoord.xy), ivec2(1), textureSize(texture0, 0) - 2);
    vec3 west = see(at + ivec2(-1, 0)), east = see(at + ivec2(1, 0)), south = see(at + ivec2(0, -1)), north = see(at + ivec2(0, 1));
    float upright = clamp((abs(east.g - west.g) - abs(north.g - south.g)) * 8.0 + 0.5, 0.1, 0.9);
    result = vec4((0.4 * see(at) + 0.3 * mix(west + east, south + north, upright)) * fragColor.rgb, 1.0);
}
