#version 330
// Only how near it is.
void main()
{
}
