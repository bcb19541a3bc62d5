#version 330
in vec3 facing;
in vec4 toEye;
in vec4 surface;
in vec4 light;

uniform vec4 sun;
uniform vec4 rimColor;

out vec4 result;

#ifdef VEILED
uniform vec4 veil;

vec4 finish(vec3 color) { return vec4(color, 1.0) * veil.x; }
#else
vec4 finish(vec3 color) { return vec4(color, light.a); }
#endif

void main()
{
#ifdef PLAIN
    result = finish(surface.rgb);
#else
    float size = dot(facing, facing);
    float longer = 1.875 - size * (1.25 - 0.375 * size); // as good as normalize, as it is nearly 1
    float towardsSun = dot(facing, sun.xyz) * longer;
    float towardsEye = dot(facing, toEye.xyz) * longer;

    float lit = clamp(towardsSun * 0.7 + 0.43, 0.0, 1.0);
    lit *= lit * (3.0 - 2.0 * lit);
    vec3 color = surface.rgb * lit + light.rgb;

    float edge = 1.0 - max(towardsEye, 0.0);
    color += rimColor.rgb * (edge * edge * edge);

    float shine = max((towardsSun + towardsEye) * toEye.w, 0.0);
    shine *= shine; shine *= shine; shine *= shine; shine *= shine; shine *= shine;
    result = finish(color + shine * 0.3);
#endif
}
