#version 330
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 wash;     // how far the edge of water runs out, over the ground
layout(location = 2) in vec2 picture;
layout(location = 3) in vec4 color;

uniform mat4 view;
uniform vec4 hazeRange; // where it begins, 1 / its length, its thickness; how much less than none there is near the eye, where colours are stronger
uniform vec4 hazeColor;
uniform vec4 daylight;  // what is left of it
uniform vec4 time;      // in seconds

out vec3 faded;         // across the shape; and into the haze
flat out vec4 surface;  // each shape has one colour: without a graphics card everything that varies costs
flat out vec3 towardsHaze;

void main()
{
    vec2 place = position.xz + wash.xz * (0.5 + 0.5 * sin(time.x * 1.1 + position.x * 0.11 + position.z * 0.08));
    gl_Position = vec4(place.x, position.y + 0.03, place.y, 1.0) * view; // just over the tops of solid things
    faded = vec3(picture, (gl_Position.w - hazeRange.x) * hazeRange.y * hazeRange.z);
    surface = vec4(color.rgb * daylight.rgb, color.a);
    towardsHaze = hazeColor.rgb - surface.rgb;
}
