in vec3 before;         // beside the line of sight, in radii of what is kept in sight, and how far along it: 0 there, 1 at the eye

// What stands between the eye and the player's creature is left out around its body, like under a lens: with a clean edge, and a soft light on what stays,
// which is returned.
float openWindow()
{
    if (before.z <= 0.0) return 0.0;
    vec2 aside = (before.xy / (1.0 - before.z) - vec2(0.0, 0.6)) / vec2(1.75, 1.55);
    float away = dot(aside, aside) - 1.15;
    if (away < 0.0) discard;
    float near = max(1.0 - away * 2.0, 0.0);
    return max(near * near * 0.35, 0.5 * (1.0 - smoothstep(0.0, 0.14, away)));
}
