#version 330
// Lit things: copies of a mesh, each with its own place, colour and glow. What changes little from corner to corner is
// worked out here: without a graphics card each pixel counts.
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 sway;     // how far the wind bends it
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 rowX;
layout(location = 5) in vec4 rowY;
layout(location = 6) in vec4 rowZ;
layout(location = 7) in vec4 tint;
layout(location = 8) in vec4 glow;

uniform mat4 view;
uniform vec4 eye;
uniform vec4 sun;       // towards it
uniform vec4 hazeRange; // where it begins, 1 / its length, its thickness; how much less than none there is near the eye, where colours are stronger
uniform vec4 hazeColor;
uniform vec4 daylight;  // what is left of it for the place: all that lives keeps its colours
uniform vec4 sunColor;
uniform vec4 shadeColor;
uniform vec4 time;      // in seconds
uniform vec4 living;    // the alpha of what doesn't belong to the place: so much of a thing through which one sees lies over it

invariant gl_Position;  // what one sees through is drawn twice, by two programs

out vec3 facing;
out vec4 toEye;   // and the factor that makes sun + toEye a direction, a little larger for what shines more
out vec4 surface; // what the sun adds
out vec4 light;   // what is seen without it; dissolved, or the alpha that tells what lives from the place

void main()
{
    vec4 local = vec4(position, 1.0);
    vec3 world = vec3(dot(rowX, local), dot(rowY, local), dot(rowZ, local));
    world.xz += sway.x * (sin(time.x * vec2(1.7, 1.3) - world.xz * 0.12) + 0.5 * sin(time.x * 0.6 - world.x * 0.04)); // gusts run over the land
    float isPlace = max(glow.a, 1.0 - color.a);

    // The inverse transpose, but for its length.
    vec3 x = vec3(rowX.x, rowY.x, rowZ.x), y = vec3(rowX.y, rowY.y, rowZ.y), z = vec3(rowX.z, rowY.z, rowZ.z);
    vec3 yz = cross(y, z);
    facing = normalize(yz * normal.x + cross(z, x) * normal.y + cross(x, y) * normal.z) * sign(dot(x, yz));

    gl_Position = vec4(world, 1.0) * view;
    gl_ClipDistance[0] = world.y; // for what ends at the ground
    toEye.xyz = normalize(eye.xyz - world);
    toEye.w = inversesqrt(max(2.0 + 2.0 * dot(sun.xyz, toEye.xyz), 0.01));

    float haze = clamp((gl_Position.w - hazeRange.x) * hazeRange.y * hazeRange.z, hazeRange.w, hazeRange.z);
    float nearGround = 0.82 + 0.18 * clamp(world.y * 0.3, 0.0, 1.0); // less light reaches what is close to it
    surface = color * tint;
    surface.rgb *= nearGround * (1.0 - haze);

    // Houses and trees are cool at their feet, unless the sky shines on them, and warm at their tops. They are also a little richer in colour.
    vec3 tone = mix(vec3(0.84, 0.82, 0.95), vec3(1.05, 1.02, 0.96), clamp(max(world.y * 0.1, facing.y * 0.8), 0.0, 1.0));
    vec3 rich = max(mix(vec3(dot(surface.rgb, vec3(0.3, 0.6, 0.1))), surface.rgb, 1.18), 0.0) * tone;
    surface.rgb = mix(surface.rgb, rich, isPlace);

    // Paint, glass and gold have strong colours, and shine. Wood, stone, plaster, cloth and snow are dull.
    vec3 paint = color.rgb * tint.rgb;
    float strength = max(max(paint.r, paint.g), paint.b) - min(min(paint.r, paint.g), paint.b);
    toEye.w *= mix(1.0, mix(0.9, 1.02, smoothstep(0.42, 0.6, strength)), isPlace);
    light = vec4(glow.rgb * (1.0 - haze) + hazeColor.rgb * haze, mix(living.x, 1.0, isPlace));

    // In the evening lamps, lit windows and gold stay as they are, and so does all that lives.
    float isLamp = smoothstep(0.3, 0.55, min(paint.r, paint.g * 1.2) - paint.b);
    vec3 dark = max(mix(vec3(dot(surface.rgb, vec3(0.3, 0.6, 0.1))), surface.rgb, 1.7 - 0.7 * daylight.g), 0.0) // richer, or it would be grey
        * (daylight.rgb + smoothstep(0.08, 0.2, paint.r - paint.b) * (1.0 - daylight.g) * vec3(0.65, 0.1, -0.45)); // sand and walls keep the warmth of the day, the rest turns blue
    surface.rgb = mix(surface.rgb, dark, isPlace * (1.0 - isLamp));

    light.rgb += surface.rgb * (shadeColor.rgb + vec3(0.10, 0.12, 0.155) * max(facing.y, 0.0));
    surface.rgb *= sunColor.rgb - shadeColor.rgb;

#ifdef PLAIN
    // The same light as for each pixel, but for each corner only, and without shine and rim.
    float lit = clamp(dot(facing, sun.xyz) * 0.7 + 0.43, 0.0, 1.0);
    lit *= lit * (3.0 - 2.0 * lit);
    surface.rgb = surface.rgb * lit + light.rgb;
#endif
}
