#version 330
uniform vec4 shade;

out vec4 result;

// What hides the creature comes over it. Of what lives behind, only this is seen through it, and the creature's face.
void main()
{
    result = shade;
}
