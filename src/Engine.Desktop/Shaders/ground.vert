#version 330
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 picture;
layout(location = 3) in vec4 color;

uniform mat4 view;
uniform vec4 hazeRange; // where it begins, 1 / its length, its thickness; how much less than none there is near the eye, where colours are stronger
uniform vec4 hazeColor;
uniform vec4 daylight;  // what is left of it

out vec3 faded;         // across the shape; and into the haze
flat out vec4 surface;  // each shape has one colour: without a graphics card everything that varies costs
flat out vec3 towardsHaze;

void main()
{
    gl_Position = vec4(position.x, position.y + 0.03, position.z, 1.0) * view; // just over the tops of solid things
    faded = vec3(picture, (gl_Position.w - hazeRange.x) * hazeRange.y * hazeRange.z);
    surface = vec4(color.rgb * daylight.rgb, color.a);
    towardsHaze = hazeColor.rgb - surface.rgb;
}
