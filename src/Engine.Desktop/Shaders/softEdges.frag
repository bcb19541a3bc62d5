#version 330
// Mixes pixels that differ from their neighbours: most of all along the edge, so that it becomes smooth and stays sharp.
// Thin lines have no such direction, there it is all around.
uniform sampler2D texture0;

out vec4 result;

vec3 see(ivec2 place) { return texelFetch(texture0, place, 0).rgb; }

void main()
{
    ivec2 at = clamp(ivec2(gl_FragCoord.xy), ivec2(2), textureSize(texture0, 0) - 3);
    vec3 own = see(at), west = see(at - ivec2(1, 0)), east = see(at + ivec2(1, 0)), south = see(at - ivec2(0, 1)), north = see(at + ivec2(0, 1));
    vec3 around = 0.25 * (west + east + south + north), apart = abs(around - own);
    float edge = clamp((apart.r + apart.g + apart.b) * 6.0 - 0.2, 0.0, 1.0);

    const vec3 light = vec3(0.35, 0.5, 0.15);
    vec2 along = vec2(dot(south - north, light), dot(east - west, light));
    float steep = max(abs(along.x), abs(along.y));
    ivec2 next = ivec2(round(along * (1.4 / max(steep, 0.001))));
    vec3 line = 0.5 * (see(at + next) + see(at - next));
    result = vec4(mix(own, mix(around, line, clamp(steep * 4.0 - 0.1, 0.0, 0.7)), edge * 0.62), 1.0);
}
