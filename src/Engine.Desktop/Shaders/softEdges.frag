#version 330
// Mixes each pixel above all with its two neighbours along the edge that it lies at: edges become smooth, and stay sharp.
// Where there is no such direction, as on thin lines, all four beside it count the same.
// Without a graphics card each place that isn't known beforehand costs three times as much, so all neighbours are read.
uniform sampler2D texture0;

out vec4 result;

vec3 see(ivec2 place) { return texelFetch(texture0, place, 0).rgb; }

void main()
{
    ivec2 at = clamp(ivec2(gl_FragCoord.xy), ivec2(1), textureSize(texture0, 0) - 2);
    vec3 west = see(at + ivec2(-1, 0)), east = see(at + ivec2(1, 0)), south = see(at + ivec2(0, -1)), north = see(at + ivec2(0, 1));
    vec3 rising = see(at + ivec2(-1, -1)) + see(at + ivec2(1, 1)), falling = see(at + ivec2(-1, 1)) + see(at + ivec2(1, -1));

    vec3 beside = west + east + south + north;
    float x = east.g - west.g, y = north.g - south.g;
    vec3 along = abs(x) + abs(y) < 0.06 ? 0.5 * beside
        : abs(x) < 0.5 * abs(y) ? west + east
        : abs(y) < 0.5 * abs(x) ? south + north
        : x * y < 0.0 ? rising : falling;
    result = vec4(0.36 * see(at) + 0.22 * along + 0.05 * beside, 1.0);
}
