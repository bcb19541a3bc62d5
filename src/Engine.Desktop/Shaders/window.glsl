in vec3 before;         // beside the line of sight, in radii of what is kept in sight, and how far along it: 0 there, 1 at the eye

// What stands between the eye and the player's creature is left out around its body. Of its rim a quarter of the pixels stays, then half, then
// three quarters, which soft edges turn into glass. What is beside it brightens: that is returned.
float openWindow()
{
    if (before.z <= 0.0) return 0.0;
    vec2 aside = (before.xy / (1.0 - before.z) - vec2(0.0, 0.6)) / vec2(1.75, 1.55);
    float away = dot(aside, aside) - 1.05;
    ivec2 odd = ivec2(gl_FragCoord.xy) & 1;
    if (away < 0.15 * float((odd.x ^ odd.y) * 2 + odd.y)) discard;
    float near = max(1.0 - away * 2.0, 0.0);
    return near * near * 0.4;
}
