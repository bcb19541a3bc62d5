/*
 * Declares an empty static class, without any state or behaviour.
 */
namespace Grellix.Engine.Desktop;
static class Placeholder;
