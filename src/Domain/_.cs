/*
 * Declares one empty static class, which has nothing to call.
 */
namespace Grellix.Domain;

static class Placeholder;
