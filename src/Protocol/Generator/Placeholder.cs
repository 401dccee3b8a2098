/*
 * Declares an empty static class, without members or behaviour.
 */
namespace Protocol.Generator;

internal static class Placeholder;
