/*
 * Declares one empty static class and nothing that runs.
 */
namespace Grellix.Game;

static class Placeholder;
