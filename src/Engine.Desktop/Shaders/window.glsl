in vec3 before;         // beside the line of sight, in radii of what is kept in sight, and how far along it: 0 there, 1 at the eye

// What stands between the eye and the player's creature is left out around its body. The rim is grainy, which looks soft and needs no blending.
void openWindow()
{
    if (before.z <= 0.0) return;
    vec2 aside = (before.xy / (1.0 - before.z) - vec2(0.0, 0.6)) / vec2(1.75, 1.55);
    vec2 cell = mod(floor(gl_FragCoord.xy), 4.0);
    float grain = fract(dot(cell, vec2(0.5, 0.25)) + 0.125 * mod(cell.x + cell.y, 2.0) + dot(floor(cell / 2.0), vec2(0.0625, 0.1875)));
    if (dot(aside, aside) < 0.85 + 0.5 * grain) discard;
}
