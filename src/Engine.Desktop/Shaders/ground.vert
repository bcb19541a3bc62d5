#version 330
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 wash;     // how far the edge of water runs out, over the ground; its height: 0 for light, more than 1 for a round mark with so sharp an edge
layout(location = 2) in vec2 picture;
layout(location = 3) in vec4 color;

uniform mat4 view;
uniform vec4 hazeRange; // where it begins, 1 / its length, its thickness; how much less than none there is near the eye, where colours are stronger
uniform vec4 hazeColor;
uniform vec4 daylight;  // what is left of it
uniform vec4 time;      // in seconds

out vec3 faded;         // across the shape; and into the haze
flat out vec4 surface;  // each shape has one colour: without a graphics card everything that varies costs
flat out float sharpness;
flat out vec3 towardsHaze;

void main()
{
    vec2 place = position.xz + wash.xz * (0.5 + 0.5 * sin(time.x * 1.1 + position.x * 0.11 + position.z * 0.08));
    gl_Position = vec4(place.x, position.y + 0.03, place.y, 1.0) * view; // just over the tops of solid things
    sharpness = max(wash.y, 1.3);
    faded = vec3(picture * sqrt(sharpness), (gl_Position.w - hazeRange.x) * hazeRange.y * hazeRange.z);
    float isGround = clamp(wash.y, 0.0, 1.0);
    vec3 dark = max(mix(vec3(dot(color.rgb, vec3(0.3, 0.6, 0.1))), color.rgb, 1.7 - 0.7 * daylight.g), 0.0) // richer, or it would be grey
        * (daylight.rgb + smoothstep(0.08, 0.2, color.r - color.b) * (1.0 - daylight.g) * vec3(0.65, 0.1, -0.45)); // sand and walls keep the warmth of the day, the rest turns blue
    vec3 lit = mix(color.rgb, dark, isGround);
    surface = vec4(lit, mix(daylight.g * 0.78, 1.0, isGround)) * color.a; // light adds to what lies below, most in the evening
    towardsHaze = (hazeColor.rgb - lit) * color.a;
}
